/**
 * Controls access to the services: until the wallet is unlocked, only the unlock service answers; afterwards only the
 * others do, and they require the macaroon.
 */
import { randomBytes } from "node:crypto";
import { existsSync, readFileSync } from "node:fs";
import { type Metadata, ServerInterceptingCall, type ServerInterceptor, status } from "@grpc/grpc-js";
import type { WalletUnlocker } from "#proto/gen/lnrpc_pb.ts";
import type { Functions } from "#simnet/daemon/server.ts";
import { Failure } from "#simnet/daemon/server.ts";
import type { LightningNode } from "./node.ts";
import { replaceFile } from "./record.ts";

export type Unlocked = {
  /** Throws while the wallet is locked. */
  node: () => LightningNode;
};

/** `unlock` starts the node with a passphrase and the wallet daemon's client key and certificate. */
export const createLock = (
  macaroonFile: string,
  unlock: (passphrase: Uint8Array, identity: Uint8Array) => Promise<LightningNode>,
) => {
  let open: LightningNode | undefined;
  let macaroon = "";

  const refusal = (path: string, metadata: Metadata): { code: status; details: string } | undefined => {
    const isUnlocker = path.startsWith("/lnrpc.WalletUnlocker/");
    if (isUnlocker === Boolean(open)) {
      return { code: status.UNIMPLEMENTED, details: `unknown service ${path.split("/")[1]}` };
    }
    if (isUnlocker || metadata.get("macaroon")[0] === macaroon) return undefined;
    return { code: status.UNAUTHENTICATED, details: "the macaroon is missing or wrong" };
  };
  const guard: ServerInterceptor = ({ path }, call) =>
    new ServerInterceptingCall(call, {
      start: (next) =>
        next({
          onReceiveMetadata: (metadata, pass) => {
            const refused = refusal(path, metadata);
            if (refused) call.sendStatus(refused);
            else pass(metadata);
          },
        }),
    });

  const functions: Functions<typeof WalletUnlocker> = {
    unlockWallet: async ({ walletPassword, tavwClientKeyCert }) => {
      const node = await unlock(walletPassword, tavwClientKeyCert).catch((error: Error) => {
        throw new Failure(error.message);
      });
      if (!existsSync(macaroonFile)) replaceFile(macaroonFile, randomBytes(32));
      macaroon = readFileSync(macaroonFile).toString("hex");
      open = node;
    },
  };

  const session: Unlocked = {
    node: () => {
      if (!open) throw new Failure("the wallet is locked", status.UNIMPLEMENTED);
      return open;
    },
  };
  return { guard, functions, session };
};
