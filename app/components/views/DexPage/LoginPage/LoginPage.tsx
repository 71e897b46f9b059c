import { loginDex } from "#app/actions/DexActions.ts";
import { PassphraseModalButton } from "#app/components/buttons/index.ts";
import { T } from "#app/i18n/T.tsx";
import { loginDexAttempt } from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

export const LoginPage = () => {
  const dispatch = useDispatch();
  const isLoggingIn = useSelector(loginDexAttempt);
  return (
    <PassphraseModalButton
      modalTitle={<T id="dex.loginPassphrase" m="Enter DEX Passphrase" />}
      passphraseLabel={<T id="dex.loginDexPassphrase" m="DEX Passphrase" />}
      buttonLabel={<T id="dex.loginPassphraseButton" m="Login" />}
      disabled={isLoggingIn}
      loading={isLoggingIn}
      onSubmit={(passphrase) => passphrase && dispatch(loginDex(passphrase))}
    />
  );
};
