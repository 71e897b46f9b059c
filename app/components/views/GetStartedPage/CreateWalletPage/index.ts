export { CreateWalletPage } from "./CreateWalletPage.tsx";
