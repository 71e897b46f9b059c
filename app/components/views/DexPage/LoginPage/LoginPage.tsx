/*
 * Asks for the DEX passphrase and passes it to loginDex. The button stays busy during the attempt,
 * and a successful login shows in the store, from which useDex picks the next step.
 */
import { loginDex } from "#app/actions/DexActions.ts";
import { T } from "#app/i18n/T.tsx";
import { loginDexAttempt } from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import { DexPassphraseButton } from "../DexPassphraseButton/DexPassphraseButton.tsx";
import { Panel } from "../Panel/Panel.tsx";

export const LoginPage = () => {
  const dispatch = useDispatch();
  return (
    <Panel>
      <DexPassphraseButton
        label={<T id="dex.loginPassphraseButton" m="Login" />}
        isBusy={useSelector(loginDexAttempt)}
        onSubmit={(passphrase) => dispatch(loginDex(passphrase))}
      />
    </Panel>
  );
};
