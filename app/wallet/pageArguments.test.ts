import { expect, it, vi } from "vitest";
import { withCheckedArguments } from "./pageArguments.ts";

const getter = {
  get host() {
    return "";
  },
};

it.each<{ what: string; given: unknown; isTaken: boolean }>([
  { what: "a text", given: "a", isTaken: true },
  { what: "a callback", given: () => {}, isTaken: true },
  { what: "bytes in a record", given: { data: new Uint8Array(3), list: [null, undefined, 1n] }, isTaken: true },
  { what: "something that passes for a text", given: { toString: () => "a", replace: () => "<b>" }, isTaken: false },
  { what: "the same, deeper", given: [{ destination: { toString: () => "a" } }], isTaken: false },
  { what: "a record that answers anew each time", given: getter, isTaken: false },
  { what: "an object of a class", given: new URL("http://a.org"), isTaken: false },
])("accepts $what as an argument from the page: $isTaken", ({ given, isTaken }) => {
  const call = vi.fn();
  const { member } = withCheckedArguments({ member: call });
  if (isTaken) {
    member("first", given);
    expect(call).toHaveBeenCalledWith("first", given);
  } else {
    expect(() => member("first", given)).toThrow("member takes plain data only");
    expect(call).not.toHaveBeenCalled();
  }
});
