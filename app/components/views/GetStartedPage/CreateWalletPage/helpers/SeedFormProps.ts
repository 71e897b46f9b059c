import type { ReactNode } from "react";
import type { Seed } from "#app/stateMachines/CreateWalletMachine.ts";

/** What a form gets that ends in a wallet from a seed. */
export type SeedFormProps = {
  decodeSeed: (typed: string) => Promise<{ decodedSeed: string }>;
  setSeed: (seed: Seed) => void;
  setError: (error: unknown) => void;
  setPassPhrase: (passPhrase: string) => void;
  onCreateWallet: () => void;
  /** Seed and passphrase are there, and nothing is wrong. */
  isValid: boolean;
  error?: ReactNode;
  sendBack: () => void;
};
