import type { Root } from "hast";
import { useEffect, useState } from "react";
import { civara } from "#app/bridge.ts";

/**
 * The elements of a proposal's text. Returns undefined until it is parsed, and "failed" for a text that takes too long or
 * can't be drawn.
 */
export const useParsedProposal = (text: string): Root | "failed" | undefined => {
  const [parsed, setParsed] = useState<{ text: string; result: Root | "failed" }>();
  useEffect(() => {
    let isCurrent = true;
    const end = (result: Root | "failed") => {
      if (isCurrent) setParsed({ text, result });
    };
    civara.parseProposal(text).then(
      (json) => end(JSON.parse(json)),
      () => end("failed"),
    );
    return () => {
      isCurrent = false;
    };
  }, [text]);
  return parsed?.text === text ? parsed.result : undefined;
};
