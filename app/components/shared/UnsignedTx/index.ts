export { UnsignedTx } from "./UnsignedTx.tsx";
