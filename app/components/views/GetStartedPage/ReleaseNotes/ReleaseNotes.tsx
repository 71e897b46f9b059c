/*
 * Lets the user page through the release notes, starting with the newest. The state is only an
 * index into the list of versions; the entry at that index is spread into the form, whose links
 * move the index.
 */
import { useState } from "react";
import { required } from "#app/helpers/required.ts";
import { Form } from "./Form/Form.tsx";

/** Newest first. */
const availableVersions = [
  { version: "2.1.1", docName: "ReleaseNote2_1_1", imgClassName: "v211" },
  { version: "1.8.0", docName: "ReleaseNote1_8_0", imgClassName: "v180" },
  { version: "1.7.0", docName: "ReleaseNote1_7_0", imgClassName: "v170" },
  { version: "1.6.0", docName: "ReleaseNote1_6_0", imgClassName: "v160" },
  { version: "1.5.0", docName: "ReleaseNote1_5_0", imgClassName: "v150" },
  { version: "1.4.0", docName: "ReleaseNote1_4_0", imgClassName: "v140" },
  { version: "1.3.1", docName: "ReleaseNote1_3_1", imgClassName: "v130" },
  { version: "1.3.0", docName: "ReleaseNote1_3_0", imgClassName: "v130" },
];

/** The changes in each release. */
export const ReleaseNotes = ({ onSendBack }: { onSendBack: () => void }) => {
  // Stays within 0 and 7 for the eight entries: "older" at 7 gives min(8, 7) = 7, and "newer" at 0
  // gives max(-1, 0) = 0.
  const [index, setIndex] = useState(0);
  return (
    <Form
      {...required(availableVersions[index], "release")}
      onSendBack={onSendBack}
      onNewerVersion={() => setIndex(Math.max(index - 1, 0))}
      onOlderVersion={() => setIndex(Math.min(index + 1, availableVersions.length - 1))}
    />
  );
};
