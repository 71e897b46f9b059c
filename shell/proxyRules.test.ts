/*
 * Runs `findProxy` for an https request over a table of rules: plain and per-scheme entries, the
 * fallback to a socks entry, the first of several places, and direct connections as an empty text.
 */
import { expect, it } from "vitest";
import { findProxy } from "./proxyRules.ts";

it.each([
  { rules: "host:8080", proxy: "http://host:8080" },
  { rules: "http=plain:1;https=secure:2", proxy: "http://secure:2" },
  { rules: "http=plain:1", proxy: "" },
  { rules: "http=plain:1; socks=any:3", proxy: "socks4://any:3" },
  { rules: "https=first:1,second:2", proxy: "http://first:1" },
  { rules: "socks5://host:1080", proxy: "socks5h://host:1080" },
  { rules: "https=socks4://host:1080;other:1", proxy: "socks4://host:1080" },
  { rules: "direct://", proxy: "" },
  { rules: "", proxy: "" },
])("an https request goes through $proxy with the rules $rules", ({ rules, proxy }) => {
  expect(findProxy(rules, "https")).toBe(proxy);
});
