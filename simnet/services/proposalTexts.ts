/** The texts of the proposals, used in rotation. */

export type ProposalText = {
  name: string;
  author: string;
  /**
   * Markdown, delivered in base64 as the proposal's index.md.
   */
  text: string;
  /**
   * The proposal with the next number links to this one as its answer. With six texts and the
   * request at index 1, proposals 1, 7 and 13 are requests, and 2, 8 and 14 answer them.
   */
  isRequest?: boolean;
  isMalicious?: boolean;
};

/**
 * Proposal n uses the entry at n modulo the list's length, so inserting or moving an entry gives
 * existing proposals other texts while their tokens stay the same. The position also decides what
 * a text goes through: the entry at index 3 belongs to proposal 3, which is abandoned before its
 * vote, but also to proposal 9, which is voted on.
 */
export const PROPOSAL_TEXTS: readonly ProposalText[] = [
  {
    name: "A wallet guide in twelve languages",
    author: "ottavia",
    text: `## What

A short, illustrated guide for people who open Quelmont for the first time.

| Part | Weeks | TAV |
|---|---:|---:|
| Text and pictures | 4 | 900 |
| Translations | 6 | 1,400 |
| ~~Print~~ | | |

- [x] outline
- [ ] everything else

See the [outline](https://example.com/guide) for details. ![A page of the guide](https://example.com/page.png)`,
  },
  {
    name: "Request for proposals: a meeting in Curaçao",
    author: "júlia",
    isRequest: true,
    text: "Where should we meet next year? Proposals that answer this request name a place, a date and a budget.",
  },
  {
    name: "Faster checks for light wallets",
    author: "bao",
    text: "Light wallets ask for more than they need. This work halves what they load.\n\n> Measured, not guessed.",
  },
  {
    name: '<img src="https://tracker.invalid/name.png"> Free coins',
    author: "<script>mallory</script>",
    isMalicious: true,
    text: `Click [here](javascript:document.title='taken') or [here](file:///etc/passwd), or [here](//tracker.invalid/link).

<script>document.title = "taken"</script>
<iframe src="https://tracker.invalid/frame"></iframe>

![A chart of the costs](https://tracker.invalid/picture.png) ![](data:image/svg+xml,%3Csvg%3E)

<a href="javascript:document.title='taken'" onclick="document.title='taken'">Free coins</a>

[A link by reference][evil] and <https://example.com/plain>.

[evil]: javascript:document.title='taken'`,
  },
  {
    name: "Меньше комиссий — a study of fees",
    author: "kirill",
    text: "A study of what people pay, and why.\n\n1. collect\n2. compare\n3. publish",
  },
  {
    name: "A radio play about money",
    author: "no-such-luck",
    text: "Six parts, twenty minutes each. <b>This markup is not for you.</b>",
  },
];
