import type { Nodes, Root } from "mdast";
import { fromMarkdown } from "mdast-util-from-markdown";
import { describe, expect, it } from "vitest";
import { Docs } from "./index.ts";

const allowed = new Set(
  ["root", "heading", "paragraph", "text", "strong", "emphasis", "list", "listItem", "link", "break"].concat([
    "thematicBreak",
    "inlineCode",
  ]),
);

const nodesOf = (node: Nodes): Nodes[] => [node, ...("children" in node ? node.children.flatMap(nodesOf) : [])];
const textOf = (root: Root) =>
  nodesOf(root)
    .map((node) => ("value" in node ? node.value : ""))
    .join(" ");

const documents = Object.entries(Docs).flatMap(([language, index]) =>
  Object.entries(index).map(([name, source]) => ({ language, name, source, root: fromMarkdown(source) })),
);

/** The figures of the coin and of its programs that a document must state. */
const figures: Record<string, string[]> = {
  GetStartedTutorialPage02: ["33 words"],
  GetStartedTutorialPage03: ["0.5%", "28 days", "142 days"],
  SeedInfo: ["33 words"],
  GapLimitInfo: ["20", "100", "1000", "1.0"],
  BalanceOverviewInfo: ["256 blocks"],
  PurchaseTicketsInfo: ["144 blocks", "0.01"],
  TicketAutoBuyerInfo: ["1.25", "125 TAV", "-2"],
  StakingTutorialPage01: ["five votes", "16%"],
  StakingTutorialPage02: ["99.5%", "28 days", "142 days"],
  TicketLifecycleTutorialPage02: ["40,960", "20 new tickets"],
  TicketLifecycleTutorialPage03: ["256 blocks", "20 hours"],
  TicketLifecycleTutorialPage04: ["256 blocks", "five tickets", "28 days", "99.5%", "142 days"],
  TicketLifecycleTutorialPage05: ["256 blocks"],
  LNWalletCreationWarningPage04: ["2-of-2", "6 confirmations"],
  LNWalletCreationWarningPage06: ["5 minutes"],
  MixerIntroduction: ["10 minutes"],
  SendFromUnmixedInfo: ["I understand the risks"],
  SignMessageInfo: ["100 TAV"],
  TrezorRecoverDevice: ["24 words", "256 bits", "33 words"],
  TrezorInitDevice: ["24 seed words"],
  DexNotes: ["0.2.0", "20 hours"],
  ConsensusVotingPage02: ["75%", "10%"],
  ConsensusVotingPage04: ["95%", "75%", "2016 blocks", "8064 blocks"],
  ConsensusVotingPage05: ["8064 blocks", "4 weeks"],
  ConsensusVotingPage06: ["75%", "10%", "6 months"],
  TicketsPage01: ["50%", "144 days"],
  StakingPage02: ["4096 blocks"],
  LifecyclePage01: ["5 votes", "80%"],
  LifecyclePage03: ["256 blocks", "21 hours"],
  LifecyclePage04: ["40960"],
  LifecyclePage05: ["50%", "28 days"],
  LifecyclePage06: ["144 days"],
  TavrelConstitution: ["20,999,999.99800912 TAV", "100/101", "6,144 blocks", "21.33 days", "31.19582664 TAV"].concat([
    "40,960",
    "8,192 blocks",
    "6%",
    "30%",
    "60%",
    "95%",
    "75%",
    "8,064 blocks",
    "10%",
    "20%",
    "2,016 blocks",
  ]),
};

it("English holds all 90 documents", () => {
  expect(Object.keys(Docs.en)).toHaveLength(90);
});

it.each(Object.entries(figures))("%s states its figures", (name, stated) => {
  const text = textOf(fromMarkdown(Docs.en[name])).replace(/\s+/g, " ");
  for (const figure of stated) expect(text).toContain(figure);
});

describe.each(documents)("$language/$name", ({ source, root }) => {
  it("keeps to the plain forms that the reader shows", () => {
    expect(source.trim()).not.toBe("");
    expect(source).not.toMatch(/[|{}\\\t\r]|<|\]\(http:/);
    const unknown = nodesOf(root).filter(({ type }) => !allowed.has(type));
    expect(unknown).toEqual([]);
    const headings = root.children.map((node, at) => (node.type === "heading" ? { depth: node.depth, at } : undefined));
    expect(headings.every((heading) => !heading || heading.depth <= 3)).toBe(true);
    expect(headings.every((heading) => heading?.depth !== 1 || heading.at === 0)).toBe(true);
    const targets = nodesOf(root).flatMap((node) => (node.type === "link" ? [node.url] : []));
    expect(targets.every((url) => url.startsWith("https://"))).toBe(true);
  });
});
