/*
 * Checks the text for a node by its form first and by its key last, and returns the first problem
 * as a message that the caller formats.
 */
import { secp256k1 } from "@noble/curves/secp256k1.js";
import { defineMessages, type MessageDescriptor } from "react-intl";
import { INVALID_NODE_ID } from "#app/constants/messages.ts";

const messages = defineMessages({
  invalidNodeFormat: { id: "ln.channelsTab.invalidNodeFormat", defaultMessage: "More than one @ in the node address" },
  invalidNodeAddressFormat: {
    id: "ln.channelsTab.invalidNodeAddressFormat",
    defaultMessage: "More than one : in the node address",
  },
  invalidNodeId: { id: "ln.channelsTab.invalidNodeId", defaultMessage: INVALID_NODE_ID },
});

/**
 * The library throws for text that is not a point on the curve, which is turned into false here.
 */
const isPublicKey = (text: string): boolean => {
  try {
    secp256k1.Point.fromHex(text);
    return true;
  } catch {
    return false;
  }
};

/**
 * Returns an error for an invalid node, which may be a key or key@host:port. Whether the host exists is not checked.
 */
export const checkNode = (node: string): MessageDescriptor | undefined => {
  // The defaults make "key" and "key@" alike: both have an empty address. Anything after a second
  // @ lands in more.
  const [key = "", address = "", ...more] = node.split("@");
  if (more.length > 0) return messages.invalidNodeFormat;
  // "host:9735" splits into two parts and passes, while "[::1]:9735" splits into four and is
  // refused.
  if (address.split(":").length > 2) return messages.invalidNodeAddressFormat;
  return isPublicKey(key) ? undefined : messages.invalidNodeId;
};
