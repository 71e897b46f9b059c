/*
 * Builds the send tab and its header. The form itself is the shared SendTransaction, which
 * receives this tab's styles and SendOutputRow as a component, so the row's look is decided here
 * while the form supplies its props. The header depends on the network and the tab on a wallet
 * service being there.
 */
import { ListUTXOsButton } from "#app/components/buttons/ListUTXOsButton/ListUTXOsButton.tsx";
import { ErrorScreen } from "#app/components/ErrorScreen/index.ts";
import { DescriptionHeader } from "#app/components/layout/index.ts";
import { Subtitle } from "#app/components/shared/index.ts";
import SendTransaction from "#app/components/shared/SendTransaction/index.ts";
import { DOCUMENTATION_SITE } from "#app/constants/endpoints.ts";
import { useService } from "#app/hooks/index.ts";
import { T } from "#app/i18n/T.tsx";
import { SendOutputRow } from "./SendOutputRow/SendOutputRow.tsx";
import styles from "./SendTab.module.css";

/**
 * The address hint follows the network, because the first letter of an address differs: T on the
 * testnet and D on the mainnet.
 */
export const SendTabHeader = () => {
  const { isTestNet } = useService();
  return (
    <DescriptionHeader
      description={
        isTestNet ? (
          <T
            id="transactions.description.send.testnet"
            m={
              "Testnet Tavrel addresses always begin with letter T and contain 26-35 alphanumeric characters\n(e.g. TxxXXXXXxXXXxXXXXxxx0XxXXXxxXxXxX0)."
            }
          />
        ) : (
          <T
            id="transactions.description.send.mainnet"
            m={
              "Mainnet Tavrel addresses always begin with letter D and contain 26-35 alphanumeric characters\n(e.g. DxxXXXXXxXXXxXXXXxxx0XxXXXxxXxXxX0X)."
            }
          />
        )
      }
    />
  );
};

export const SendTab = () => {
  const { walletService } = useService();
  // Without a wallet service the form is not mounted at all, and the error screen stands in for
  // the whole tab.
  if (!walletService) return <ErrorScreen />;
  return (
    <>
      <Subtitle
        title={<T id="send.subtitle" m="Send TAV" />}
        className={styles.subtitle}
        docUrl={`${DOCUMENTATION_SITE}/wallets/quelmont/using-quelmont/#send`}
      >
        <ListUTXOsButton />
      </Subtitle>
      <SendTransaction styles={styles} SendOutputRow={SendOutputRow} />
    </>
  );
};
