// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { afterEach, expect, it, vi } from "vitest";
import { SEED_WORDS } from "#app/constants/seed.ts";
import { drawPage } from "#test/page/draw.tsx";
import { heldCalls } from "#test/page/fakeWallet.ts";
import { ExistingSeed } from "./ExistingSeed.tsx";
import { faultOf, isHexSeed, wordsInText } from "./seedReading.ts";

// Replaces the bridge with an empty wallet, so that importing the form does not load the real one.
vi.mock("#app/bridge.ts", () => ({ wallet: {} }));

afterEach(cleanup);

/** Renders the form with a fake daemon that answers on demand. */
const open = () => {
  // Each call to `decodeSeed` is recorded in `asked` and stays pending until the test answers or
  // refuses it, which lets a test choose the order of the answers.
  const decoding = heldCalls<[string], { decodedSeed: string }>();
  // Holds the last values that the form reported, as its parent would receive them.
  const form = { seed: undefined as unknown, error: undefined as unknown };
  drawPage(
    <ExistingSeed
      decodeSeed={decoding.call}
      setSeed={(seed) => {
        form.seed = seed;
      }}
      setError={(error) => {
        form.error = error;
      }}
      setPassPhrase={() => {}}
      onCreateWallet={() => {}}
      isValid={false}
      sendBack={() => {}}
    />,
  );
  return { ...decoding, form };
};

// Two valid texts are entered before any answer arrives, and the later request is answered first.
// The late answer to the first text must not replace the second seed.
it("returns only the seed that is on the screen, in whatever order the daemon answers", async () => {
  const { asked, form } = open();
  fireEvent.click(screen.getByRole("button", { name: "hex" }));
  const type = (value: string) =>
    fireEvent.change(screen.getByRole("textbox", { name: "Confirm Seed Key" }), { target: { value } });
  const [first, second] = ["aa".repeat(32), "bb".repeat(32)];
  type(first);
  type(second);
  await act(async () => asked[1]!.answer({ decodedSeed: second }));
  await act(async () => asked[0]!.answer({ decodedSeed: first }));
  expect(form).toEqual({ seed: second, error: "" });

  // 64 digits and one more make 65, an odd number: the seed is dropped and no third request is
  // sent.
  type(`${second}b`);
  expect(form.seed).toEqual([]);
  expect(form.error).toBeTruthy();
  expect(asked.map(({ args: [text] }) => text)).toEqual([first, second]);
});

// The requests are, in order: hex, pasted words, hex again and words again. Each switch to a
// filled entry decodes it anew, because the seed of the hidden entry was discarded.
it("creates the wallet from the visible entry, and shows errors of the daemon itself", async () => {
  const { asked, form } = open();
  const show = (entry: string) => fireEvent.click(screen.getByRole("button", { name: entry }));
  const [hex, words] = ["cc".repeat(32), "the words' seed"];
  show("hex");
  fireEvent.change(screen.getByRole("textbox", { name: "Confirm Seed Key" }), { target: { value: hex } });
  await act(async () => asked[0]!.answer({ decodedSeed: hex }));
  show("words");
  // No word has been entered yet, so the switch only clears the seed and sends no request.
  expect(form.seed).toEqual([]);
  fireEvent.paste(screen.getByRole("combobox", { name: "1." }), {
    clipboardData: { getData: () => SEED_WORDS.slice(0, 33).join(" ") },
  });
  await act(async () => asked[1]!.answer({ decodedSeed: words }));
  expect(form.seed).toBe(words);
  show("hex");
  await act(async () => asked[2]!.answer({ decodedSeed: hex }));
  expect(form.seed).toBe(hex);

  show("words");
  await act(async () => asked[3]!.refuse(new Error("14 UNAVAILABLE: no connection")));
  expect(form.seed).toEqual([]);
  // The error is a React element, so the test reads the message from its props; the status prefix
  // "14 UNAVAILABLE: " has been removed.
  expect((form.error as { props: object }).props).toMatchObject({ values: { error: "no connection" } });
});

it("marks a wrong word until it is changed", async () => {
  const { asked } = open();
  // `place` counts from 1, like the labels on the screen.
  const choose = async (place: number, typed: string) => {
    const entry = screen.getByRole("combobox", { name: `${place}.` });
    fireEvent.change(entry, { target: { value: typed } });
    fireEvent.keyDown(entry, { key: "Enter", keyCode: 13 });
  };
  const isMarked = () => document.querySelector("[class*=error] [class*=number]")?.textContent;
  await choose(3, "apple");
  // This second choice sends the second request, `asked[1]`, whose text holds both words.
  await choose(20, "aardvark");
  // the daemon's index ignores empty entries
  await act(async () =>
    asked[1]!.refuse(new Error("word aardvark is not valid at position 1, check for misspellings")),
  );
  // The daemon reports position 1, counting from 0 among the two entered words, yet the mark
  // belongs on the twentieth entry.
  expect(isMarked()).toBe("20.");
  await choose(20, "absurd");
  // The mark disappears with the change itself, while the new request is still unanswered.
  expect(isMarked()).toBeUndefined();
});

// Uses simulated key presses, since the test depends on Tab and Enter both accepting the word and
// moving the focus on.
it("accepts words that are typed one after the other", async () => {
  const { asked } = open();
  await userEvent.click(screen.getByRole("combobox", { name: "1." }));
  await userEvent.keyboard("apple{Tab}absurd{Enter}acme{Tab}");
  expect(asked.at(-1)?.args[0].trim()).toBe("apple absurd acme");
});

const words = SEED_WORDS.slice(0, 33);

// Numbering, capitals and punctuation are ignored, but the count must be exact: 34 words or 32
// give no result.
it.each([
  { text: words.map((word, index) => `${index + 1}) ${word.toUpperCase()}.`).join("\n"), found: 33 },
  { text: `${words.join(" ")} aardvark`, found: undefined },
  { text: words.slice(1).join(" "), found: undefined },
])("finds $found words in a pasted text", ({ text, found }) => {
  expect(wordsInText(text)?.length).toBe(found);
});

// Covers both ends of the range and an odd length: 32 and 128 digits pass, while 30, 33 and 130
// fail.
it.each([
  { length: 30, isSeed: false },
  { length: 32, isSeed: true },
  { length: 33, isSeed: false },
  { length: 128, isSeed: true },
  { length: 130, isSeed: false },
])("accepts $length digits as a seed: $isSeed", ({ length, isSeed }) => {
  expect(isHexSeed("F".repeat(length))).toBe(isSeed);
  // One character that is not a hexadecimal digit spoils a text of the same length.
  expect(isHexSeed(`${"F".repeat(length - 1)}g`)).toBe(false);
});

// A checksum mismatch counts as an error only when all 33 words are filled in; with fewer, the
// seed is merely unfinished.
it.each([
  { filled: 33, fault: { isMismatch: true } },
  { filled: 32, fault: { isMismatch: false } },
  { filled: 1, fault: {} },
])("an invalid checksum with $filled words shows $fault", ({ filled, fault }) => {
  const entries = words.map((word, index) => ({ word: index < filled ? word : "", index, error: false }));
  expect(faultOf(new Error("checksum mismatch"), entries)).toEqual(fault);
});
