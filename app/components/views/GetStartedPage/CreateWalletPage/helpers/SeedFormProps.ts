import type { ReactNode } from "react";
import type { Seed } from "#app/stateMachines/CreateWalletMachine.ts";

/** The properties of a form that creates a wallet from a seed. */
export type SeedFormProps = {
  decodeSeed: (typed: string) => Promise<{ decodedSeed: string }>;
  setSeed: (seed: Seed) => void;
  setError: (error: unknown) => void;
  setPassPhrase: (passPhrase: string) => void;
  onCreateWallet: () => void;
  /** Seed and passphrase are complete and valid. */
  isValid: boolean;
  error?: ReactNode;
  sendBack: () => void;
};
