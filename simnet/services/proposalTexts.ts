/** What the proposals are about, in turn. */

export type ProposalText = { name: string; author: string; text: string; isRequest?: boolean };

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
