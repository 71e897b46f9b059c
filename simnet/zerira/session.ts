/** What the daemon's services share: whether the wallet is unlocked, and the node that runs since then. */
import type { LightningNode } from "./node.ts";

export type Unlocked = {
  /** Fails while the wallet is locked. */
  node: () => LightningNode;
};
