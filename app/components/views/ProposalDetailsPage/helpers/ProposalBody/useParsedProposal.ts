import type { Root } from "hast";
import { useEffect, useState } from "react";

const TIMEOUT_MS = 20_000;

/**
 * Parses a proposal's text in a worker, since a few malicious lines can take minutes. Returns undefined until that is
 * done, and "failed" for a text that takes too long or can't be drawn.
 */
export const useParsedProposal = (text: string): Root | "failed" | undefined => {
  const [parsed, setParsed] = useState<{ text: string; result: Root | "failed" }>();
  useEffect(() => {
    const parser = new Worker(new URL("./parserWorker.ts", import.meta.url), { type: "module" });
    const end = (result: Root | "failed") => {
      clearTimeout(timeout);
      parser.terminate();
      setParsed({ text, result });
    };
    const timeout = setTimeout(end, TIMEOUT_MS, "failed");
    parser.onmessage = ({ data }: MessageEvent<Root>) => end(data);
    parser.onerror = () => end("failed");
    parser.postMessage(text);
    return () => {
      clearTimeout(timeout);
      parser.terminate();
    };
  }, [text]);
  return parsed?.text === text ? parsed.result : undefined;
};
