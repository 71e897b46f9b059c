export { DiscoverAccounts } from "./DiscoverAccounts.tsx";
export { OpenWallet } from "./OpenWallet.tsx";
