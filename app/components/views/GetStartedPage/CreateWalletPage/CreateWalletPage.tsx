/**
 * Makes a wallet's database, in the daemon that was started for it: from a new seed, from one that its owner has, or from
 * an extended public key. Follows the creation chart, does the work of its states and answers it with events.
 *
 * The seed lies in the chart's context and in the screens below, nowhere else. It ends with the wallet created, or with
 * what was begun of it removed.
 */

import { useSelector as useSnapshot } from "@xstate/react";
import { type ReactNode, useEffect, useEffectEvent } from "react";
import { InvisibleButton } from "#app/components/buttons/index.ts";
import { TavrelLoading } from "#app/components/indicators/index.ts";
import { Step } from "#app/components/layout/Step/Step.tsx";
import { required } from "#app/helpers/required.ts";
import type { CreateWalletRef, Seed } from "#app/stateMachines/CreateWalletMachine.ts";
import { WalletClosed } from "#app/store/index.ts";
import { useTopOfPage } from "../hooks/useTopOfPage.ts";
import { BackBtnMsg } from "../messages/index.ts";
import { ConfirmSeed } from "./ConfirmSeed/ConfirmSeed.tsx";
import { CopySeed } from "./CopySeed/CopySeed.tsx";
import styles from "./CreateWalletPage.module.css";
import { ExistingSeed } from "./ExistingSeed/ExistingSeed.tsx";
import { useCreateWallet } from "./useCreateWallet.ts";

type Props = {
  createWalletRef: CreateWalletRef;
  isTestNet: boolean;
  /** Leads back to the list of wallets. */
  onSendBack: () => void;
};

export const CreateWalletPage = (props: Props) => {
  const state = useSnapshot(props.createWalletRef, ({ value }) => value);
  return (
    <Step name={state} className={styles.creation}>
      <Creation {...props} />
    </Step>
  );
};

const Creation = ({ createWalletRef, isTestNet, onSendBack }: Props) => {
  const { send } = createWalletRef;
  const { value: state, context } = useSnapshot(createWalletRef, (snapshot) => snapshot);
  const showTop = useTopOfPage(state);
  const { decodeSeed, cancelCreateWallet, generateSeed, ...commands } = useCreateWallet();
  const { isNew = false, walletMasterPubKey, isTrezor, isLedger, mnemonic = "", passPhrase, error } = context;
  const seed = typeof context.seed === "string" ? context.seed : "";
  const isValid = Boolean(seed && passPhrase && !error);

  const cancelWalletCreation = async () => {
    await cancelCreateWallet();
    onSendBack();
  };

  /** Waits for the wallet while the chart shows that something runs. One that fails leaves nothing behind. */
  const create = async (request: Promise<unknown>) => {
    send({ type: "CONTINUE" });
    try {
      await request;
      send({ type: "WALLET_CREATED" });
    } catch (error) {
      // whoever closed the wallet leads on
      if (error instanceof WalletClosed) return;
      await cancelCreateWallet();
      send({ type: "ERROR", payload: { error } });
    }
  };
  const onCreateWallet = () => {
    if (passPhrase && isValid) void create(commands.createWalletRequest("", passPhrase, seed, isNew));
  };

  const enter = useEffectEvent(async (entered: typeof state) => {
    if (entered === "createWalletInit") {
      const isWatchingOnly = Boolean(walletMasterPubKey);
      send({ type: "CREATE_WALLET", isNew });
      send({ type: "RESTORE_WATCHING_ONLY_WALLET", isWatchingOnly });
      send({ type: "RESTORE_WALLET", isRestore: !isNew, isWatchingOnly });
    }
    if (entered === "generateNewSeed") {
      send({ type: "CONTINUE" });
      try {
        const { seedMnemonic, seedBytes } = await generateSeed();
        // without coins at stake nobody has to prove that the words were written down
        send({ type: "SEED_GENERATED", payload: { mnemonic: seedMnemonic, seed: isTestNet ? seedBytes : undefined } });
      } catch (error) {
        if (error instanceof WalletClosed) return;
        await cancelCreateWallet();
        send({ type: "ERROR", payload: { error } });
      }
    }
    if (entered === "restoreWatchingOnly") {
      await create(
        commands.createWatchOnlyWalletRequest(required(walletMasterPubKey, "master public key"), isLedger, isTrezor),
      );
    }
  });
  // once for each state: an event that leaves the chart where it is begins nothing anew
  // biome-ignore lint/correctness/useExhaustiveDependencies: another chart begins in the same state
  useEffect(() => void enter(state), [state, createWalletRef]);

  const seedForm = {
    decodeSeed,
    isValid,
    error: error as ReactNode,
    setSeed: (seed: Seed) => send({ type: "VALIDATE_DATA", seed }),
    setPassPhrase: (passPhrase: string) => send({ type: "VALIDATE_DATA", passPhrase }),
    setError: (error: unknown) => send({ type: "VALIDATE_DATA", error }),
    onCreateWallet,
  };

  switch (state) {
    case "newWallet":
      return (
        <CopySeed mnemonic={mnemonic} sendContinue={() => send({ type: "CONTINUE" })} sendBack={cancelWalletCreation} />
      );
    case "confirmSeed":
      return (
        <ConfirmSeed
          {...seedForm}
          mnemonic={mnemonic}
          showTop={showTop}
          sendBack={() => send({ type: "BACK", isTestNet })}
        />
      );
    case "writeSeed":
      return <ExistingSeed {...seedForm} sendBack={cancelWalletCreation} />;
    case "loading":
    case "restoreWatchingOnly":
      return (
        <>
          <TavrelLoading />
          <InvisibleButton className={styles.giveUp} onClick={cancelWalletCreation}>
            <BackBtnMsg />
          </InvisibleButton>
        </>
      );
    default:
      return null;
  }
};
