export {
  LedgerLoaderBarContainer,
  TrezorLoaderBarContainer,
} from "./DeviceLoaderBarContainer/DeviceLoaderBarContainer.tsx";
export { PreCreateWallet } from "./PreCreateWallet.tsx";
