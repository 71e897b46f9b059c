/*
 * Checks the Markdown documents of all languages against tables of their structure and figures.
 * Each source is parsed into a tree, which `formOf` reduces to a short description of blocks and
 * spans, and `figuresOf` to its numbers with units. English must match its table exactly; a
 * translation must match the same entry, or its own in `differing`, with numbers compared
 * regardless of order and notation. A last suite holds each document to a small subset of
 * Markdown. Whoever edits a document's structure or figures has to change its entry as well.
 */
import type { Nodes, Root } from "mdast";
import { fromMarkdown } from "mdast-util-from-markdown";
import { describe, expect, it } from "vitest";
import { locales } from "../locales/index.ts";
import { Docs } from "./index.ts";

/**
 * The node types that a document may contain. Others, such as images, tables, block quotes and raw
 * HTML, fail the last suite.
 */
const allowed = new Set(
  ["root", "heading", "paragraph", "text", "strong", "emphasis", "list", "listItem", "link", "break"].concat([
    "thematicBreak",
    "inlineCode",
  ]),
);

/**
 * The node and all its descendants, each parent before its children. Nodes without `children`,
 * such as text, end the recursion.
 */
const nodesOf = (node: Nodes): Nodes[] => [node, ...("children" in node ? node.children.flatMap(nodesOf) : [])];

const isList = ({ type }: Nodes): boolean => type === "list";

/**
 * Names a top-level block: "h2" for a heading of depth 2, "ul4" for a bulleted list with four
 * items. Anything unknown counts as "p" here and is left to the check against `allowed`.
 */
const blockName = (node: Nodes): string => {
  if (node.type === "heading") return `h${node.depth}`;
  if (node.type === "list") return `${node.ordered ? "ol" : "ul"}${node.children.length}`;
  return node.type === "thematicBreak" ? "hr" : "p";
};

/** The blocks in their order, a number behind a list's name for its items and behind "p" for paragraphs in a row. */
const formOf = (root: Root): string => {
  const blocks = root.children.map(blockName).join(" ");
  // Counted in the whole tree, so spans inside headings and list items are included. A type that
  // doesn't occur is omitted, hence plain entries such as "p3".
  const spans = ["strong", "emphasis", "link"].flatMap((type) => {
    const count = nodesOf(root).filter((node) => node.type === type).length;
    return count > 0 ? [`${count} ${type}`] : [];
  });
  // A row of n paragraphs, joined by spaces, has 2n - 1 characters: "p p p" has 5, and (5 + 1) / 2
  // gives "p3". No other block name contains a "p", so nothing else is replaced.
  return [blocks.replace(/p( p)*/g, (row) => `p${(row.length + 1) / 2}`), ...spans].join(", ");
};

const UNITS = "TAV|blocks|minutes|hours?|days|weeks?|months|times|votes|tickets|words|bits|confirmations";
/**
 * A minus sign counts only after a space, so the hyphen of a range such as "3-5" is left out.
 * Points, commas and slashes count only between digits: "100/101" is one figure, but the full stop
 * after "100." isn't part of it. A unit must follow after one space and end at a word boundary.
 */
const FIGURE = new RegExp(`(?:(?<= )-)?\\d(?:[\\d.,/]*\\d)?%?(?: (?:${UNITS})\\b)?`, "g");

const textOf = (root: Root): string => {
  const text = nodesOf(root).map((node) => ("value" in node ? node.value : ""));
  // Joining with spaces keeps neighbouring blocks apart. Line breaks and no-break spaces become
  // plain spaces, the only ones that the patterns for figures recognise; so a bold "5" followed by
  // " votes" still reads "5 votes".
  return text.join(" ").replace(/\s+/g, " ");
};

const figuresOf = (root: Root): string => (textOf(root).match(FIGURE) ?? []).join("; ");

/** The numbers of a text in any order and in any language's notation: "1,234.5", "1.234,5" and "1 234,5" are equal. */
const numbersOf = (text: string): string[] => {
  // Removes a separator followed by exactly three digits: "1.234,5" becomes "1234,5", and
  // "1,234.5" becomes "1234.5". A decimal with exactly three places loses its point too. The
  // table's figures are separated by "; ", so neighbours there don't merge.
  const ungrouped = text.replace(/(?<=\d)[.,’ ](?=\d{3}(?!\d))/g, "");
  // A comma that is left between digits is a decimal one: "1234,5" becomes "1234.5". The space in
  // "75 %" is dropped to equal "75%".
  const plain = ungrouped.replace(/(?<=\d),(?=\d)/g, ".").replace(/(?<=\d) (?=%)/g, "");
  // Sorted because a translation may state its figures in another order. Duplicates stay, so a
  // number given twice must occur twice. Units and minus signs are ignored: "-2" counts as "2".
  return (plain.match(/\d(?:[\d./]*\d)?%?/g) ?? []).sort();
};

/**
 * Matches end at a letter, digit or underscore, which leaves out the closing bracket of a link and
 * a full stop after an address.
 */
const addressesOf = (source: string): string[] => source.match(/https:[\w./-]*\w/g) ?? [];

/** What each English document is made of, and the figures that it states, in their order. */
const english: Record<string, [form: string, figures?: string]> = {
  BalanceOverviewInfo: ["h1 p6, 6 strong", "256 blocks"],
  BlocksPage01: ["p3"],
  BlocksPage02: ["p3"],
  BlocksPage03: ["p3", "5 tickets; 3 votes"],
  BlocksPage04: ["p3"],
  BlocksPage05: ["p2"],
  ConsensusCodePage01: ["p1"],
  ConsensusVotingPage01: ["p1"],
  ConsensusVotingPage02: ["p1", "75%; 10%"],
  ConsensusVotingPage03: ["p1"],
  ConsensusVotingPage04: ["p1, 1 link", "95%; 75%; 2016 blocks; 8064 blocks"],
  ConsensusVotingPage05: ["p1", "8064 blocks; 4 weeks"],
  ConsensusVotingPage06: ["p1", "75%; 10%; 6 months"],
  ConsensusVotingPage07: ["p1"],
  DexNotes: ["p7, 1 link", "0.2.0; 0.2.0; 20 hours"],
  GapLimitInfo: ["h1 p2 ol2 p1 ol2, 1 strong", "20; 20; 20; 20; 1.0; 100; 1000; 20; 20"],
  GetStartedTutorialPage01: ["h1 p4, 4 strong"],
  GetStartedTutorialPage02: ["h1 p4, 4 strong", "33 words"],
  GetStartedTutorialPage03: ["h1 p1 ul2 p3, 1 strong", "0.5%; 28 days; 142 days"],
  GetStartedTutorialPage04: ["h1 p5, 2 strong"],
  IdentityPage01: ["p1"],
  IdentityPage02: ["p1"],
  IdentityPage03: ["p1"],
  IdentityPage04: ["p1"],
  LNBackupInfo: ["h1 p4, 3 strong, 2 emphasis"],
  LNForceCloseChannelWarning: ["h2 p1, 1 emphasis"],
  LNWalletCreationWarningPage01: ["p1, 1 emphasis, 1 link"],
  LNWalletCreationWarningPage02: ["p2"],
  LNWalletCreationWarningPage03: ["p1, 1 emphasis, 1 link"],
  LNWalletCreationWarningPage04: ["p2", "2; 2; 6 confirmations"],
  LNWalletCreationWarningPage05: ["p1"],
  LNWalletCreationWarningPage06: ["p1", "5 minutes"],
  LifecyclePage01: ["p1", "5 votes; 80%"],
  LifecyclePage02: ["p2"],
  LifecyclePage03: ["p1", "256 blocks; 21 hours"],
  LifecyclePage04: ["p1", "40960 tickets"],
  LifecyclePage05: ["p1", "50%; 28 days"],
  LifecyclePage06: ["p1", "144 days"],
  MixerIntroduction: ["p5, 1 strong", "10 minutes"],
  PassphraseInfo: ["h1 p2"],
  PowPosPage01: ["p1"],
  PowPosPage02: ["p1"],
  PowPosPage03: ["p1"],
  PreCreateLedgerWallet1: ["p2, 1 link"],
  PreCreateLedgerWallet2: ["p1"],
  PreCreateTrezorWallet1: ["p2, 1 link"],
  PreCreateTrezorWallet2: ["p1, 1 link", "1491"],
  PurchasePrivacyTicketsInfo: ["h2 p1"],
  PurchaseTicketsInfo: ["h1 p10, 10 strong", "144 blocks; 0.01"],
  ReleaseNote1_3_0: ["p6 h2 ul4 h2 ul5", "5 times; 1 hour; 5; 10 minutes; 20 minutes; 2; 3; 3"],
  ReleaseNote1_3_1: ["p2 h2 ul3 h2 ul5", "4; 2.0.8"],
  ReleaseNote1_4_0: ["p4 h2 ul7 h2 ul12 h2 ul4, 2 link", "2; 1; 0001; 2; 0.0001 TAV"],
  ReleaseNote1_5_0: ["p1 h2 ul2 h2 ul3 h2 ul5"],
  ReleaseNote1_6_0: ["p3 ul6 h2 ul1 p3 ul2 h2 ul4", "20 minutes; 6 confirmations"],
  ReleaseNote1_7_0: ["p1 ul4 p1 h2 ul3 h2 ul7 h2 ul11", "0.4.0; 2017; 1.7.0"],
  ReleaseNote1_8_0: ["p1 ul5 h2 ul9, 1 link", "0.6.1"],
  ReleaseNote2_1_1: ["p1 ul3, 3 link", "0013; 1.0.4; 2.1.0"],
  ScriptNotRedeemableInfo: ["h1 p1 ol2"],
  SeedCopyWarning: ["p4, 1 emphasis, 1 link"],
  SeedInfo: ["h1 p2", "33 words"],
  SendFromUnmixedInfo: ["p2"],
  SignMessageInfo: ["h1 p2, 1 strong, 1 emphasis", "100 TAV"],
  StakingPage01: ["p2"],
  StakingPage02: ["p1", "5; 4096 blocks"],
  StakingPage03: ["p1, 1 link"],
  StakingTutorialPage01: ["p2", "5 votes; 16%"],
  StakingTutorialPage02: ["p3", "99.5%; 28 days; 142 days"],
  TavrelConstitution: [
    "h1 p1 hr h3 ul6 hr h3 ul9 hr h3 ul9, 7 emphasis, 6 link",
    "20,999,999.99800912 TAV; 100/101; 6,144 blocks; 21.33 days; 31.19582664 TAV; 50%; 40,960; 5 tickets; 3; 5; 28 days; 8,192 blocks; 40,960 blocks; 142 days; 6%; 5 votes; 30%; 60%; 3; 5 votes; 60%; 95%; 75%; 8,064 blocks; 4 weeks; 75%; 10%; 8,064 blocks; 4 weeks; 10%; 60%; 20%; 2,016 blocks; 1 week",
  ],
  TavrelIntoPage01: ["p1"],
  TavrelIntoPage02: ["p1"],
  TicketAutoBuyerInfo: ["h1 p5, 5 strong", "0; 0; 100; 1.25; 125 TAV; -2"],
  TicketLifecycleTutorialPage01: ["p1"],
  TicketLifecycleTutorialPage02: ["p2", "40,960 tickets; 20"],
  TicketLifecycleTutorialPage03: ["p3", "256 blocks; 20 hours"],
  TicketLifecycleTutorialPage04: ["p1", "256 blocks; 5 tickets; 28 days; 99.5%; 142 days"],
  TicketLifecycleTutorialPage05: ["p3", "256 blocks"],
  TicketLifecycleTutorialPage06: ["p1"],
  TicketsPage01: ["p1", "50%; 144 days"],
  TicketsPage02: ["p1", "5 tickets"],
  TicketsPage03: ["p1"],
  TrezorBackupDevice: ["p1"],
  TrezorDeviceSetup: ["p1, 1 link"],
  TrezorFirmwareUpdateWarning: ["p2, 2 strong, 1 emphasis"],
  TrezorInitDevice: ["p1", "24"],
  TrezorRecoverDevice: ["p1, 2 strong, 1 emphasis", "24 words; 256 bits; 33 words"],
  TrezorWalletCreationPassPhraseWarning: ["p2, 3 strong, 1 link"],
  TrezorWipeDevice: ["p1, 1 strong, 1 emphasis"],
  UIAnimationsInfo: ["h1 p2"],
  VerifyMessageInfo: ["h1 p1"],
  WalletCreationWarning: ["p3, 1 strong, 1 emphasis"],
};

/** What a translation has instead of the English form and figures, by language and name. */
const differing: Record<string, [form: string, figures?: string]> = {
  "de/LNWalletCreationWarningPage02": ["p1, 1 emphasis"],
  "de/LNWalletCreationWarningPage04": ["p1", "6"],
  "de/LNWalletCreationWarningPage05": ["p1, 2 emphasis"],
  "de/MixerIntroduction": ["p5, 1 strong", "20"],
  "de/StakingTutorialPage01": ["p2", "5; 6%"],
  "de/WalletCreationWarning": ["p5, 1 strong, 1 emphasis"],
  "es/LNWalletCreationWarningPage02": ["p1, 1 emphasis"],
  "es/LNWalletCreationWarningPage04": ["p1", "6"],
  "es/LNWalletCreationWarningPage05": ["p1, 2 emphasis"],
  "es/MixerIntroduction": ["p5, 1 strong", "20"],
  "es/WalletCreationWarning": ["p5, 1 strong, 1 emphasis"],
  "fr/BlocksPage01": ["p1"],
  "fr/BlocksPage02": ["p2"],
  "fr/BlocksPage03": ["p2", "3"],
  "fr/BlocksPage04": ["p2"],
  "fr/BlocksPage05": ["p1"],
  "fr/GetStartedTutorialPage01": ["h1 p4, 5 strong"],
  "fr/LNWalletCreationWarningPage03": ["p1, 1 link"],
  "fr/MixerIntroduction": ["p6, 1 strong", "10"],
  "fr/StakingTutorialPage01": ["p2", "5; 6%"],
  "fr/TicketLifecycleTutorialPage01": ["p2"],
  "it/LNWalletCreationWarningPage02": ["p1, 1 emphasis"],
  "it/LNWalletCreationWarningPage04": ["p1", "6"],
  "it/LNWalletCreationWarningPage05": ["p1, 2 emphasis"],
  "it/MixerIntroduction": ["p5, 1 strong", "20"],
  "it/StakingTutorialPage01": ["p2", "5; 6%"],
  "it/TicketLifecycleTutorialPage03": ["p1 ol2", "256; 20"],
  "it/WalletCreationWarning": ["p5, 1 strong, 1 emphasis"],
  "ja/SeedCopyWarning": ["h1 p5"],
  "ja/WalletCreationWarning": ["p5, 1 strong, 1 emphasis"],
  "pl/LNWalletCreationWarningPage02": ["p1, 1 emphasis"],
  "pl/LNWalletCreationWarningPage05": ["p1, 2 emphasis"],
  "pl/WalletCreationWarning": ["p5, 1 strong, 1 emphasis"],
  "pt/GapLimitInfo": ["h1 p2 ol2 p1 ol2, 1 emphasis", "20; 20; 20; 20; 1.0; 100; 1000; 20; 20"],
  "pt/LNWalletCreationWarningPage02": ["p1, 1 emphasis"],
  "pt/LNWalletCreationWarningPage04": ["p1", "6"],
  "pt/LNWalletCreationWarningPage05": ["p1, 1 emphasis"],
  "pt/MixerIntroduction": ["p5, 1 strong", "20"],
  "pt/SeedCopyWarning": ["h1 p5"],
  "pt/SignMessageInfo": ["h2 p2", "100"],
  "pt/StakingTutorialPage01": ["p2", "5; 6%"],
  "pt/WalletCreationWarning": ["p5, 1 strong, 1 emphasis"],
  "zh/LNWalletCreationWarningPage02": ["p1, 1 emphasis"],
  "zh/LNWalletCreationWarningPage04": ["p1", "6"],
  "zh/LNWalletCreationWarningPage05": ["p1, 2 emphasis"],
  "zh/MixerIntroduction": ["p5, 1 strong", "20"],
  "zh/ReleaseNote1_4_0": ["p4 h2 ul6 h2 ul11 h2 ul3, 1 link", "0.0001"],
  "zh/WalletCreationWarning": ["p5, 1 strong, 1 emphasis"],
  "zh_HK/LNWalletCreationWarningPage02": ["p1, 1 emphasis"],
  "zh_HK/LNWalletCreationWarningPage04": ["p1", "6"],
  "zh_HK/MixerIntroduction": ["p5, 1 strong", "20"],
  "zh_HK/SignMessageInfo": ["h1 p2, 1 strong", "100"],
  "zh_HK/StakingTutorialPage01": ["p2", "5; 6%"],
  "zh_HK/TrezorFirmwareUpdateWarning": ["p2, 1 strong, 1 emphasis"],
};

it("English holds every document", () => {
  // Compares both ways, so a document without an entry fails as well as an entry without a
  // document.
  expect(Object.keys(Docs.en).sort()).toEqual(Object.keys(english).sort());
});

// An entry without figures demands that the document has none, hence the empty default.
it.each(Object.entries(english))("%s has its form and its figures, and no others", (name, [form, figures = ""]) => {
  const root = fromMarkdown(Docs.en[name]);
  expect({ form: formOf(root), figures: figuresOf(root) }).toEqual({ form, figures });
});

/**
 * Parsed once while the tests are collected. The suites share these trees and must not modify
 * them.
 */
const documents = Object.entries(Docs).flatMap(([language, index]) =>
  Object.entries(index).map(([name, source]) => ({ language, name, source, root: fromMarkdown(source) })),
);

const translations = documents.filter(({ language }) => language !== "en");

it.each(translations)("$language/$name has the English form, figures and links", ({ language, name, source, root }) => {
  // An entry in `differing` replaces the English one as a whole, including its figures:
  // "fr/BlocksPage03" needs two paragraphs and only the number 3, where English has three
  // paragraphs, 5 and 3.
  const [form, figures = ""] = differing[`${language}/${name}`] ?? english[name];
  // The expected figures go through `numbersOf` as well, which drops their units and order: "256
  // blocks; 20 hours" also matches a text that mentions 20 first.
  expect({ form: formOf(root), numbers: numbersOf(textOf(root)) }).toEqual({ form, numbers: numbersOf(figures) });
  // A translation may omit an English address, but each one that it has must occur in the English
  // source.
  expect(addressesOf(Docs.en[name])).toEqual(expect.arrayContaining(addressesOf(source)));
});

// Otherwise the user types what the document says, and the dialog doesn't accept it.
it.each(locales)("SendFromUnmixedInfo quotes the phrase that its dialog demands in $key", ({ key, messages }) => {
  // "zh-HK" is looked up as "zh_HK" first, then as "zh". A region without documents of its own
  // thus uses those of its language.
  const index = Docs[key.replace("-", "_")] ?? Docs[key.split("-")[0]];
  const phrase = messages["sendFromUnmixedModal.copyConfirmationPhrase"] ?? "I understand the risks";
  // A language without this document falls back to the English one, which must then contain the
  // phrase of that locale.
  expect(index?.SendFromUnmixedInfo ?? Docs.en.SendFromUnmixedInfo).toContain(phrase);
});

describe.each(documents)("$language/$name", ({ source, root }) => {
  it("keeps to the plain forms that the reader shows", () => {
    // An empty document would pass the checks below, since they'd have no nodes to object to.
    expect(source.trim()).not.toBe("");
    // Tested on the source, because parsing would already have interpreted escapes and markup.
    // Table bars, braces, backslashes, tabs, carriage returns, any "<" and links to plain "http:"
    // are refused.
    expect(source).not.toMatch(/[|{}\\\t\r]|<|\]\(http:/);
    const unknown = nodesOf(root).filter(({ type }) => !allowed.has(type));
    // Compared with an empty list instead of a count, so that a failure shows the offending nodes.
    expect(unknown).toEqual([]);
    // The position is kept for the check that a heading of depth 1 can only be the first block.
    // Other blocks become undefined and pass both checks.
    const headings = root.children.map((node, at) => (node.type === "heading" ? { depth: node.depth, at } : undefined));
    expect(headings.every((heading) => !heading || heading.depth <= 3)).toBe(true);
    expect(headings.every((heading) => heading?.depth !== 1 || heading.at === 0)).toBe(true);
    // Finds items that directly contain another list, since lists may have only one level.
    const nested = nodesOf(root).filter((node) => node.type === "listItem" && node.children.some(isList));
    expect(nested).toEqual([]);
    const targets = nodesOf(root).flatMap((node) => (node.type === "link" ? [node.url] : []));
    // Checks the parsed targets, so relative addresses and other schemes fail too, not only those
    // that the pattern above finds.
    expect(targets.every((url) => url.startsWith("https://"))).toBe(true);
  });
});
