/*
 * Lets the user set the DEX passphrase and, if wanted, recover an account from an existing seed.
 * The component only draws: useInitPage holds the checkbox, the seed and the error flag, and
 * decides whether a submitted passphrase leads to initDex.
 */
import { useIntl } from "react-intl";
import { SetNewPassphraseModalButton } from "#app/components/buttons/index.ts";
import { TextInput } from "#app/components/inputs/index.ts";
import { Checkbox } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import { Panel } from "../Panel/Panel.tsx";
import styles from "./InitPage.module.css";
import { useInitPage } from "./useInitPage.ts";

/**
 * The seed field exists only while the checkbox is ticked, but its text lives in the hook.
 * Unticking and ticking again therefore brings back what was typed.
 */
export const InitPage = () => {
  const { formatMessage } = useIntl();
  // isSeedMissing is passed as showErrors, so the message about a missing seed waits for a
  // submission and doesn't greet the user on an untouched field. initDexAttempt blocks the
  // passphrase button while the client is being initialised.
  const page = useInitPage();
  return (
    <Panel>
      <p>
        <T
          id="dex.newPassphrase"
          m="Please set a new passphrase for the DEX.  You may use the same passphrase as you use for your wallet, or choose a new one."
        />
      </p>
      <p>
        <T
          id="dex.newPassphraseNote"
          m="Note: If you lose the DEX passphrase, you will be forced to create a new DEX account and pay your registration fee again."
        />
      </p>
      <Checkbox
        id="hasDexSeed"
        label={<T id="dex.hasDexSeed.label" m="I already have a DEX seed to recover." />}
        description={
          <T
            id="dex.hasDexSeed.description"
            m="A DEX seed allows you to recover your account at a particular server and your native DEX wallets."
          />
        }
        checked={page.hasDexSeed}
        onChange={page.toggleHasDexSeed}
      />
      {page.hasDexSeed && (
        <TextInput
          id="dexSeed"
          className={styles.seedInput}
          required
          label={formatMessage({ id: "dex.hasDexSeed.seed", defaultMessage: "DEX Seed" })}
          placeholder={formatMessage({ id: "dex.hasDexSeed.seed", defaultMessage: "DEX Seed" })}
          value={page.dexSeed}
          onChange={({ target }) => page.onChangeSeed(target.value)}
          showErrors={page.isSeedMissing}
          requiredMessage={<T id="dex.hasDexSeed.missing" m="You must enter a seed." />}
        />
      )}
      <SetNewPassphraseModalButton
        modalTitle={<T id="dex.initPassphrase" m="Set DEX Passphrase" />}
        buttonLabel={<T id="dex.initPassphraseButton" m="Set DEX Passphrase" />}
        disabled={page.initDexAttempt}
        loading={page.initDexAttempt}
        onSubmit={page.onSetPassphrase}
      />
    </Panel>
  );
};
