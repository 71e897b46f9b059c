/*
 * Checks which message checkNode gives for keys, addresses and malformed input. It compares the
 * default English text, so no translations have to be set up.
 */
import { expect, it } from "vitest";
import { PEERS } from "#simnet/zerira/peers.ts";
import { checkNode } from "./checkNode.ts";

const { key } = PEERS[0]!;

// A row without says expects undefined, that is, a valid node. The key of 02 and 32 bytes of ff
// has the right length, but its x coordinate exceeds the field, so it is no point on the curve.
it.each([
  { node: key },
  { node: key.toUpperCase() },
  { node: `${key}@10.0.0.1:9735` },
  { node: `${key}@` },
  { node: `${key}@a@b`, says: "More than one @ in the node address" },
  { node: `${key}@[::1]:9735`, says: "More than one : in the node address" },
  { node: "", says: "Invalid Node Id" },
  { node: key.slice(1), says: "Invalid Node Id" },
  { node: `02${"ff".repeat(32)}`, says: "Invalid Node Id" },
  { node: `${key}00`, says: "Invalid Node Id" },
])("for the node '$node' shows: $says", ({ node, says }) => {
  expect(checkNode(node)?.defaultMessage).toBe(says);
});
