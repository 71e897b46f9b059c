import { expect, it } from "vitest";
import { MainNetParams } from "#app/constants/tavrel.ts";
import { decodeRawTransaction } from "./decodedTransaction.ts";

/** Two outputs with the same script, serialized without witness and without inputs. */
const withScripts = (script: number[]) => {
  const output = [...Array(8).fill(1), 0, 0, script.length, ...script];
  return Uint8Array.from([1, 0, 1, 0, 0, 2, ...output, ...output, ...Array(8).fill(0)]);
};

it("recognises a ticket's commitment only at odd output indexes", () => {
  const commitment = [0x6a, 0x1e, ...Array(30).fill(0)];
  const { outputs } = decodeRawTransaction(withScripts(commitment), MainNetParams);
  expect(outputs[0].decodedScript).toMatchObject({ scriptClass: 0, address: null });
  expect(outputs[1].decodedScript).toEqual({
    scriptClass: 0,
    requiredSig: 0,
    address: "DsQxuVRvS4eaJ42dhQEsCXauMWjvopWgrVg",
  });
});

it.each([
  { given: ["00", MainNetParams], text: "rawtx requested for decoding is not an acceptable object" },
  { given: [withScripts([]), undefined], text: "chainParams can not be undefined" },
])("refuses to decode: $text", ({ given, text }) => {
  expect(() => decodeRawTransaction(...(given as Parameters<typeof decodeRawTransaction>))).toThrow(text);
});
