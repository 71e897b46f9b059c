/**
 * Creates a wallet's database, in the daemon that was started for it: from a new seed, an existing one, or an extended
 * public key. Runs the creation's state machine, does the work of each state and sends the results as events.
 *
 * The seed is only in the state machine's context and in the screens below. At the end the wallet is created, or its
 * files are removed.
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
  /** Returns to the list of wallets. */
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

  /** Waits for the wallet while a loading screen is shown. If the creation fails, its files are removed. */
  const create = async (request: Promise<unknown>) => {
    send({ type: "CONTINUE" });
    try {
      await request;
      send({ type: "WALLET_CREATED" });
    } catch (error) {
      // the command that closed the wallet navigates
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
        // on the test network, the user need not confirm that the words were written down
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
  // runs once for each state, not again for events that keep the state
  // biome-ignore lint/correctness/useExhaustiveDependencies: another state machine starts in the same state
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
