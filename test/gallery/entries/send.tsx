/*
 * Shows the form for sending in three situations that differ by the store around it. The stores
 * are made once, when the module loads, so they outlast a new rendering of the samples. Each
 * StoreProvider replaces the gallery's general store for its own sample only.
 */
import SendTransaction from "#app/components/shared/SendTransaction/index.ts";
import { StoreProvider } from "#app/store/react.ts";
import { Sample } from "#test/gallery/Sample.tsx";
import { SendRow } from "#test/gallery/SendRow.tsx";
import { sampleStore } from "#test/gallery/sampleWallet.ts";
import styles from "#test/gallery/send.module.css";

const wallet = sampleStore({ walletLoader: { allowSendFromUnmixed: true } });
/**
 * The explicit undefined matters: sampleStore spreads these changes over its defaults, so leaving
 * the key out would keep account 1 as the mixed account. The change account stays 2.
 */
const watchingOnly = sampleStore({ walletLoader: { isWatchingOnly: true, mixedAccount: undefined } });
const mixing = sampleStore({ grpc: { accountMixerRunning: true } });

export const title = "Sending";

/**
 * In the second sample the receiving account 2 is the one named "unmixed" in sampleAccounts, and
 * its choice is locked.
 */
export default () => (
  <>
    <Sample title="SendTransaction" wide stacked>
      <StoreProvider store={wallet}>
        <SendTransaction SendOutputRow={SendRow} styles={styles} />
      </StoreProvider>
    </Sample>
    <Sample title="While the mixer runs, to own accounts only" wide stacked>
      <StoreProvider store={mixing}>
        <SendTransaction
          SendOutputRow={SendRow}
          styles={styles}
          onlySendSelfAllowed
          receiveAccount={2}
          receiveAccountsSelectDisabled
          hideDetails
          sendButtonLabel="Send to Self"
        />
      </StoreProvider>
    </Sample>
    <Sample title="From a wallet without keys" wide stacked>
      <StoreProvider store={watchingOnly}>
        <SendTransaction SendOutputRow={SendRow} styles={styles} />
      </StoreProvider>
    </Sample>
  </>
);
