/*
 * Makes the user save the DEX seed before the setup goes on. If the seed is not loaded, a button
 * asks for the DEX passphrase and requests the seed from the client; once it is in the store, a
 * second button takes that place and toggles between a hint and the seed. Confirming is possible
 * as soon as the seed is loaded, whether or not it has been revealed.
 */
import { useState } from "react";
import { confirmDexSeed, exportSeedDex } from "#app/actions/DexActions.ts";
import { CopyToClipboardButton, KeyBlueButton } from "#app/components/buttons/index.ts";
import { classNames, Message, Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import { dexSeed, exportSeedDexAttempt } from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import { DexPassphraseButton } from "../DexPassphraseButton/DexPassphraseButton.tsx";
import styles from "./ConfirmDexSeed.module.css";

/**
 * Shared by the button that loads the seed and the one that uncovers it, so both steps carry the
 * same label.
 */
const RevealText = () => <T id="dex.seed.Hidden" m="Click to reveal DEX Account Seed" />;

/** Hidden until the user clicks. */
const Seed = ({ seed }: { seed: string }) => {
  // Kept in the component, so the seed is covered again whenever this part is mounted anew. The
  // copy button and the tooltip about hiding depend on it too.
  const [isRevealed, setRevealed] = useState(false);
  return (
    <>
      <Tooltip
        className={styles.seedTooltip}
        content={<T id="dex.hide.seed" m="Click to Hide DEX Account Seed" />}
        placement="bottom"
        disabled={!isRevealed}
      >
        <button
          type="button"
          className={isRevealed ? classNames(styles.seedArea, "mono") : styles.seedAreaHidden}
          onClick={() => setRevealed(!isRevealed)}
        >
          {isRevealed ? seed : <RevealText />}
        </button>
      </Tooltip>
      {isRevealed && <CopyToClipboardButton className={styles.seedClipboard} textToCopy={seed} />}
    </>
  );
};

/** The client returns the seed only with its password. */
const MissingSeed = () => {
  // A wrong passphrase leaves the store without a seed, so this button stays and the user can try
  // again.
  const dispatch = useDispatch();
  return (
    <DexPassphraseButton
      label={<RevealText />}
      isBusy={useSelector(exportSeedDexAttempt)}
      onSubmit={(passphrase) => dispatch(exportSeedDex(passphrase))}
    />
  );
};

export const ConfirmDexSeed = () => {
  const dispatch = useDispatch();
  // The selector yields a function that returns the seed, or nothing before it has been loaded;
  // `?.()` covers both cases.
  const seed = useSelector(dexSeed)?.();
  return (
    <div className={styles.container}>
      <Message kind="warning">
        <T
          id="dex.instructions.seed"
          m="You should carefully write down your application seed and save a copy. Should you lose access to this machine or the critical application files, the seed can be used to restore your DEX accounts and native wallets. DEX accounts created in prior versions are not recoverable with this seed, so be sure to export any such accounts from the DEX Settings page."
        />
      </Message>
      <div className={classNames(styles.isRow, styles.seed)}>
        <span className={styles.seedLabel}>
          <T id="dex.seed" m="DEX Account Seed" />:
        </span>
        {seed ? <Seed seed={seed} /> : <MissingSeed />}
      </div>
      <KeyBlueButton disabled={!seed} onClick={() => void dispatch(confirmDexSeed())}>
        <T id="dex.confirmDexSeedButton" m="I have copied the DEX Account Seed" />
      </KeyBlueButton>
    </div>
  );
};
