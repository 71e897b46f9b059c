import { expect, it } from "vitest";
import { formatIni, parseIni } from "./ini.ts";

it("reads a file in the same way as the daemons", () => {
  // `rpcpass` is split at its first "=" only: the second one, "#" and ";" belong to the value.
  const text =
    '; a comment\r\nrpcuser = top\r\n\r\n[Application Options]\n# another\nrpcpass=ab#cd;ef=\nquoted="a \\"b\\""\nnolisten\n';
  expect(parseIni(text)).toEqual([
    { name: "", entries: [["rpcuser", "top"]] },
    {
      name: "Application Options",
      entries: [
        ["rpcpass", "ab#cd;ef="],
        ["quoted", 'a "b"'],
        ["nolisten", "true"],
      ],
    },
  ]);
});

it("reads back what it has written, including repeated keys and unusual values", () => {
  const values = ["/home/a#1; b", "true", "", " blanks\u2028 ", '"quotes"', "two\nlines", "C:\\data\\new"];
  // The empty section without a name is needed for equality, because `parseIni` returns one even
  // when no line precedes the first header.
  const sections = [
    { name: "", entries: [] },
    { name: "Application Options", entries: values.map((value): [string, string] => ["key", value]) },
  ];
  expect(parseIni(formatIni(sections))).toEqual(sections);
});
