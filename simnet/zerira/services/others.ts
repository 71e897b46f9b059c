/** The services `Autopilot` and `WatchtowerClient`. */

import { status } from "@grpc/grpc-js";
import { secp256k1 } from "@noble/curves/secp256k1.js";
import { hexToBytes, rawToHex } from "#app/helpers/byteActions.ts";
import type { Autopilot } from "#proto/gen/autopilotrpc_pb.ts";
import type { WatchtowerClient } from "#proto/gen/wtclientrpc_pb.ts";
import type { Functions } from "#simnet/daemon/server.ts";
import { Failure } from "#simnet/daemon/server.ts";
import type { Unlocked } from "../unlocking.ts";

/**
 * Reads and switches the autopilot and keeps the list of watchtowers, all on the unlocked node.
 * The autopilot's switch is a field of the node object and is not followed by a save here, whereas
 * each change of the towers goes into the node's record and is then saved. Towers are told apart
 * by their key in hex, so keys are converted from and to bytes at the edge of each call.
 */
export const autopilotFunctions = ({ node }: Unlocked): Functions<typeof Autopilot> => ({
  status: () => ({ active: node().isAutopilotActive }),
  modifyStatus: ({ enable }) => {
    node().isAutopilotActive = enable;
  },
});

/**
 * A host name, IPv4 address or IPv6 address in brackets, with an optional port: "tower",
 * "tower:9911" and "[::1]:9911" pass. A bare "::1" fails, since its colons could not be told from
 * the port's.
 */
const HOST_AND_PORT = /^(\[[0-9a-f:]+\]|[^\s:]+)(:\d{1,5})?$/i;

const ROOM = 1024;

export const watchtowerFunctions = ({ node }: Unlocked): Functions<typeof WatchtowerClient> => ({
  addTower: ({ pubkey, address }) => {
    const { record } = node();
    // `true` accepts the compressed form only, so one tower cannot be stored under two spellings
    // of its key.
    if (!secp256k1.utils.isValidPublicKey(pubkey, true))
      throw new Failure("invalid public key", status.INVALID_ARGUMENT);
    if (!HOST_AND_PORT.test(address)) throw new Failure(`invalid address "${address}"`, status.INVALID_ARGUMENT);
    const key = rawToHex(pubkey);
    const known = record.towers.find((tower) => tower.key === key);
    // Adding a known tower again extends its addresses, and repeating an address changes nothing.
    if (!known) record.towers.push({ key, addresses: [address] });
    else if (!known.addresses.includes(address)) known.addresses.push(address);
    node().save();
  },
  listTowers: ({ includeSessions }) => ({
    towers: node().record.towers.map(({ key, addresses }) => ({
      pubkey: hexToBytes(key),
      addresses,
      activeSessionCandidate: true,
      numSessions: 1,
      sessions: includeSessions ? [{ maxBackups: ROOM, sweepAtomsPerByte: 10_000 }] : [],
    })),
  }),
  removeTower: ({ pubkey }) => {
    const { record } = node();
    const others = record.towers.filter(({ key }) => key !== rawToHex(pubkey));
    // An unchanged length means that no key matched. The throw comes before the record is replaced
    // or saved.
    if (others.length === record.towers.length) throw new Failure("tower not found", status.NOT_FOUND);
    record.towers = others;
    node().save();
  },
});
