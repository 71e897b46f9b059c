import { CreateWalletForm } from "./CreateWalletForm/CreateWalletForm.tsx";
import { type PreCreateWalletProps, usePreCreateWallet } from "./usePreCreateWallet.ts";

/** Asks what a new wallet is called, and begins it. */
export const PreCreateWallet = (props: PreCreateWalletProps) => {
  const wallet = usePreCreateWallet(props);
  return <CreateWalletForm {...wallet} isCreateNewWallet={props.isCreateNewWallet} />;
};
