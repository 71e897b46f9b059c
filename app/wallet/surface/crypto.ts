/**
 * Gives the page a synchronous hash of bytes or text.
 */
export type WalletCryptoBridge = { blake256: (data: Uint8Array | string) => Uint8Array };
