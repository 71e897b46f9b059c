/** The illustrated tutorials. Their names and descriptions are in English; the slides are translated. */
import type { ReactNode } from "react";
import { T } from "#app/i18n/T.tsx";

/**
 * One page of a tutorial. The label and title are React nodes, so that a T element can translate
 * them when it is rendered; doc and images are plain keys that are looked up elsewhere. The
 * compiler accepts any string for those keys, so a typing error in one only shows in the test that
 * looks up each document in Docs.en and each picture in the theme's icons. A slide has no id: it
 * is known by its index in the tutorial's slides.
 */
export type TutorialSlide = {
  /** The slide's label. */
  label: ReactNode;
  /**
   * Shown as the heading of the open slide, and often longer than the label: the second slide of
   * powPos has the label "PoS" and the title "Proof-of-Stake". The two use separate message ids in
   * most slides, so a change to the text of one doesn't reach the other.
   */
  title: ReactNode;
  /** The in-app document below the title. */
  doc: string;
  /** Shown alternately. */
  images: readonly string[];
};

/**
 * The shape that each tutorial in the catalogue is checked against. It holds fixed content only;
 * which slides were seen and which one is current live in TutorialProgress, and are joined to an
 * entry by the tutorial's name. The title and desc are strings and not nodes, so a T element can't
 * be put there without changing this type and the code that reads it.
 */
export type TutorialEntry = {
  /**
   * It is part of the accessible name of the tutorial's card: the tests open powPos by looking for
   * a button that matches "Hybrid PoW". A new title therefore also needs a change in those tests.
   */
  title: string;
  /**
   * Required, but it may be empty, as it is for identity, so code that shows it has to cope with
   * an empty text.
   */
  desc: string;
  /**
   * A name for pictureKey, which cuts off the ending "Thumb": "powPosThumb" becomes
   * "tutorial-powPos-thumb". It is optional, and identity has none, so readers must handle
   * undefined. For ln the thumbnail is written "lnThumb" while the slides begin with "LN";
   * pictureKey turns both into "ln", so "LNSlideImage1" becomes "tutorial-ln-slide1".
   */
  thumbnailImage?: string;
  /**
   * The order matters beyond the display, because progress is stored as indices into this array.
   * With [0, 1] stored for a tutorial, putting a new slide in front would make the new slide count
   * as seen, and the slide that was second would count as not seen. Adding a slide at the end
   * keeps the stored indices correct. The last position is also special: that slide is marked as
   * seen as soon as it is shown, the others when the user continues.
   */
  slides: readonly TutorialSlide[];
};

/**
 * The keys are more than labels in the code: the stored progress is filed under them, as in {
 * powPos: [0, 1, 2] }, so a renamed key no longer finds what the user has already seen. The
 * numbers in the message ids and documents don't have to follow the position of a slide: the
 * second slide of ln uses label6 and page 06, but picture 2. The object has no type annotation on
 * purpose of its keys: "satisfies" at its end checks the entries and still keeps the exact names,
 * where an annotation with Record<string, TutorialEntry> would reduce them to string.
 */
const tutorials = {
  tavrelIntro: {
    title: "Tavrel Intro",
    desc: "Learn how and why Tavrel was created.",
    thumbnailImage: "tavrelIntroThumb",
    slides: [
      {
        label: <T id="tutorials.tavrelIntro.label1" m="Why was Tavrel created?" />,
        title: <T id="tutorials.tavrelIntro.title1" m="Why was Tavrel created?" />,
        doc: "TavrelIntoPage01",
        images: ["tavrelIntroSlideImage1"],
      },
      {
        label: <T id="tutorials.tavrelIntro.label2" m="Governance systems" />,
        title: <T id="tutorials.tavrelIntro.title2" m="Governance systems empower its community of stakeholders." />,
        doc: "TavrelIntoPage02",
        images: ["tavrelIntroSlideImage2-1", "tavrelIntroSlideImage2-2"],
      },
    ],
  },
  ln: {
    title: "What is Lightning Network?",
    desc: "Learn the basics of Lightning Network, our 2nd layer implementation for super fast transactions.",
    thumbnailImage: "lnThumb",
    slides: [
      {
        label: <T id="tutorials.ln.label1" m="Important" />,
        title: <T id="tutorials.ln.title1" m="Import information to avoid loss of funds:" />,
        doc: "LNWalletCreationWarningPage01",
        images: ["LNSlideImage1"],
      },
      {
        label: <T id="tutorials.ln.label6" m="Lightning is a 2nd Layer Network" />,
        title: (
          <T
            id="tutorials.ln.title6"
            m="Lightning Network is a 2nd layer network on top of the Tavrel blockchain, designed to facilitate micropayments more efficiently."
          />
        ),
        doc: "LNWalletCreationWarningPage06",
        images: ["LNSlideImage2"],
      },
      {
        label: <T id="tutorials.ln.label2" m="Staying Online" />,
        title: <T id="tutorials.ln.title2" m="It's preferred to keep your wallet online most of the time." />,
        doc: "LNWalletCreationWarningPage02",
        images: ["LNSlideImage3"],
      },
      {
        label: <T id="tutorials.ln.label3" m="Watchtower Service" />,
        title: <T id="tutorials.ln.title3" m="Episodic wallets should use a watchtower service for safety." />,
        doc: "LNWalletCreationWarningPage03",
        images: ["LNSlideImage4"],
      },
      {
        label: <T id="tutorials.ln.label4" m="Channels and Confirmations" />,
        title: (
          <T
            id="tutorials.ln.title4"
            m="Sending and receiving amounts are limited to what is available in your published channels."
          />
        ),
        doc: "LNWalletCreationWarningPage04",
        images: ["LNSlideImage5"],
      },
      {
        label: <T id="tutorials.ln.label5" m="Unlocked During Operations" />,
        title: <T id="tutorials.ln.title5" m="Minimize risk by using a separate wallet for Lightning." />,
        doc: "LNWalletCreationWarningPage05",
        images: ["LNSlideImage6"],
      },
    ],
  },
  consensusCode: {
    title: "Consensus Code",
    desc: "Most other coins don't upgrade consensus code in a fair or decentralized way.  Tavrel's voting system allows for smooth upgrades that are easily understood.",
    thumbnailImage: "consensusCodeThumb",
    slides: [
      {
        label: <T id="tutorials.consensusCode.label1" m="Consensus Code" />,
        title: <T id="tutorials.consensusCode.title1" m="Focus on Consensus Code" />,
        doc: "ConsensusCodePage01",
        images: ["consensusCodeSlideImage1-1", "consensusCodeSlideImage1-2"],
      },
    ],
  },
  powPos: {
    title: "Hybrid PoW/PoS",
    desc: "With a hybrid system, we've taken the best features of both PoW and PoS to obtain fair and secure block creation.",
    thumbnailImage: "powPosThumb",
    slides: [
      {
        label: <T id="tutorials.powPos.label1" m="PoW" />,
        title: <T id="tutorials.powPos.title1" m="Proof-of-Work" />,
        doc: "PowPosPage01",
        images: ["powPosSlideImage1"],
      },
      {
        label: <T id="tutorials.powPos.label2" m="PoS" />,
        title: <T id="tutorials.powPos.title2" m="Proof-of-Stake" />,
        doc: "PowPosPage02",
        images: ["powPosSlideImage2"],
      },
      {
        label: <T id="tutorials.powPos.label3" m="Hybrid PoW/PoS" />,
        title: <T id="tutorials.powPos.title3" m="Hybrid PoW/PoS - best of both worlds" />,
        doc: "PowPosPage03",
        images: ["powPosSlideImage3"],
      },
    ],
  },
  tickets: {
    title: "Staking and Tickets",
    desc: "Staking doesn't have to be complicated. Tavrel's system of tickets and votes makes it easy to understand how your hard-earned TAV can be put to use.",
    thumbnailImage: "ticketsThumb",
    slides: [
      {
        label: <T id="tutorials.tickets.label1" m="Buying tickets" />,
        title: <T id="tutorials.tickets.title1" m="Tickets can be purchased to participate in the PoS system." />,
        doc: "TicketsPage01",
        images: ["ticketsSlideImage1"],
      },
      {
        label: <T id="tutorials.tickets.label2" m="Tickets have multiple uses" />,
        title: <T id="tutorials.tickets.title2" m="Tickets have multiple uses" />,
        doc: "TicketsPage02",
        images: ["ticketsSlideImage2-1", "ticketsSlideImage2-2"],
      },
      {
        label: <T id="tutorials.tickets.label3" m="Rewards" />,
        title: <T id="tutorials.tickets.title3" m="Rewards" />,
        doc: "TicketsPage03",
        images: ["ticketsSlideImage3-1", "ticketsSlideImage3-2"],
      },
    ],
  },
  staking: {
    title: "Core Functions of Staking",
    desc: "Learn about the core functions of staking, and how your votes lead to real changes.",
    thumbnailImage: "stakingThumb",
    slides: [
      {
        label: <T id="tutorials.staking.label1" m="Previous Block Validation" />,
        title: <T id="tutorials.staking.title1" m="Previous Block Validation" />,
        doc: "StakingPage01",
        images: ["stakingSlideImage1"],
      },
      {
        label: <T id="tutorials.staking.label2" m="Consensus Changes" />,
        title: <T id="tutorials.staking.title2" m="Consensus Changes" />,
        doc: "StakingPage02",
        images: ["stakingSlideImage2"],
      },
      {
        label: <T id="tutorials.staking.label3" m="Treasury and Project Management" />,
        title: <T id="tutorials.staking.title3" m="Treasury and Project Management" />,
        doc: "StakingPage03",
        images: ["stakingSlideImage3-1", "stakingSlideImage3-2", "stakingSlideImage4-1", "stakingSlideImage4-2"],
      },
    ],
  },
  lifecycle: {
    title: "Ticket Lifecycle",
    desc: "Learn all about how a ticket is created, consumed, and the rewards for voting.",
    thumbnailImage: "lifecycleThumb",
    slides: [
      {
        label: <T id="tutorials.lifecycle.label1" m="Tickets to real rewards" />,
        title: <T id="tutorials.lifecycle.title1" m="Tickets to real rewards" />,
        doc: "LifecyclePage01",
        images: ["lifecycleSlideImage1-1", "lifecycleSlideImage1-2"],
      },
      {
        label: <T id="tutorials.lifecycle.label2" m="Ticket's Lifecycle" />,
        title: <T id="tutorials.lifecycle.label2" m="Ticket's Lifecycle" />,
        doc: "LifecyclePage02",
        images: ["lifecycleSlideImage2"],
      },
      {
        label: <T id="tutorials.lifecycle.label3" m="Immature tickets" />,
        title: <T id="tutorials.lifecycle.title3" m="Immature tickets" />,
        doc: "LifecyclePage03",
        images: ["lifecycleSlideImage3-1", "lifecycleSlideImage3-2"],
      },
      {
        label: <T id="tutorials.lifecycle.label4" m="Live Tickets" />,
        title: <T id="tutorials.lifecycle.title4" m="Live Tickets" />,
        doc: "LifecyclePage04",
        images: ["lifecycleSlideImage4-1", "lifecycleSlideImage4-2"],
      },
      {
        label: <T id="tutorials.lifecycle.label5" m="Voted Tickets" />,
        title: <T id="tutorials.lifecycle.title5" m="Voted Tickets" />,
        doc: "LifecyclePage05",
        images: [
          "lifecycleSlideImage5-1",
          "lifecycleSlideImage5-2",
          "lifecycleSlideImage5-3",
          "lifecycleSlideImage5-4",
        ],
      },
      {
        label: <T id="tutorials.lifecycle.label6" m="Missed or Expired" />,
        title: <T id="tutorials.lifecycle.title6" m="Missed or Expired" />,
        doc: "LifecyclePage06",
        images: ["lifecycleSlideImage6-1", "lifecycleSlideImage6-2", "lifecycleSlideImage6-3"],
      },
    ],
  },
  consensusVoting: {
    title: "Consensus Voting",
    desc: "Learn all about how the consensus vote takes place and how your votes are tabulated.",
    thumbnailImage: "consensusVotingThumb",
    slides: [
      {
        label: <T id="tutorials.consensusVoting.label1" m="Overview" />,
        title: <T id="tutorials.consensusVoting.title1" m="Overview" />,
        doc: "ConsensusVotingPage01",
        images: ["consensusVotingSlideImage1"],
      },
      {
        label: <T id="tutorials.consensusVoting.label2" m="Rules" />,
        title: <T id="tutorials.consensusVoting.title2" m="Rules" />,
        doc: "ConsensusVotingPage02",
        images: ["consensusVotingSlideImage2"],
      },
      {
        label: <T id="tutorials.consensusVoting.label3" m="Infrastructure" />,
        title: <T id="tutorials.consensusVoting.title3" m="Infrastructure" />,
        doc: "ConsensusVotingPage03",
        images: ["consensusVotingSlideImage3"],
      },
      {
        label: <T id="tutorials.consensusVoting.label4" m="Upgrade" />,
        title: <T id="tutorials.consensusVoting.title4" m="Upgrade" />,
        doc: "ConsensusVotingPage04",
        images: ["consensusVotingSlideImage4"],
      },
      {
        label: <T id="tutorials.consensusVoting.label5" m="Timeframe" />,
        title: <T id="tutorials.consensusVoting.title5" m="Timeframe" />,
        doc: "ConsensusVotingPage05",
        images: ["consensusVotingSlideImage5"],
      },
      {
        label: <T id="tutorials.consensusVoting.label6" m="Outcomes" />,
        title: <T id="tutorials.consensusVoting.title6" m="Outcomes" />,
        doc: "ConsensusVotingPage06",
        images: ["consensusVotingSlideImage6"],
      },
      {
        label: <T id="tutorials.consensusVoting.label7" m="Conclusion" />,
        title: <T id="tutorials.consensusVoting.title7" m="Conclusion" />,
        doc: "ConsensusVotingPage07",
        images: ["consensusVotingSlideImage7"],
      },
    ],
  },
  blocks: {
    title: "Block Creation",
    desc: "Small description of the tutorial in 1-2 sentences. Small description of the tutorial in 1-2 sentences. ",
    thumbnailImage: "blocksThumb",
    slides: [
      {
        label: <T id="tutorials.blocks.label1" m="Introduction to Block Voting" />,
        title: <T id="tutorials.blocks.title1" m="Introduction to Block Voting" />,
        doc: "BlocksPage01",
        images: ["blocksSlideImage1"],
      },
      {
        label: <T id="tutorials.blocks.label2" m="Votes" />,
        title: <T id="tutorials.blocks.title2" m="Votes" />,
        doc: "BlocksPage02",
        images: ["blocksSlideImage2"],
      },
      {
        label: <T id="tutorials.blocks.label3" m="Rejection" />,
        title: <T id="tutorials.blocks.title3" m="Rejection" />,
        doc: "BlocksPage03",
        images: ["blocksSlideImage3"],
      },
      {
        label: <T id="tutorials.blocks.label4" m="Incentives" />,
        title: <T id="tutorials.blocks.title4" m="Incentives" />,
        doc: "BlocksPage04",
        images: ["blocksSlideImage4"],
      },
      {
        label: <T id="tutorials.blocks.label5" m="Hard forks" />,
        title: <T id="tutorials.blocks.title5" m="Hard forks" />,
        doc: "BlocksPage05",
        images: ["blocksSlideImage5"],
      },
    ],
  },
  identity: {
    title: "Identity (Civara/CMS)",
    desc: "",
    slides: [
      {
        label: <T id="tutorials.identity.label1" m="Back-up your ID" />,
        title: <T id="tutorials.identity.title1" m="Back-up your ID" />,
        doc: "IdentityPage01",
        images: ["identitySlideImage1"],
      },
      {
        label: <T id="tutorials.identity.label2" m="Identity and Proposals" />,
        title: <T id="tutorials.identity.title2" m="Identity and Proposals" />,
        doc: "IdentityPage02",
        images: ["identitySlideImage2"],
      },
      {
        label: <T id="tutorials.identity.label3" m="Identity and CMS" />,
        title: <T id="tutorials.identity.title3" m="Identity and CMS" />,
        doc: "IdentityPage03",
        images: ["identitySlideImage3"],
      },
      {
        label: <T id="tutorials.identity.label4" m="Submit invoices in time" />,
        title: <T id="tutorials.identity.title4" m="Submit invoices in time" />,
        doc: "IdentityPage04",
        images: ["identitySlideImage4"],
      },
    ],
  },
} satisfies Record<string, TutorialEntry>;

/**
 * The union of the keys above, so a tutorial added to the object becomes a valid name without a
 * change here. Because the names are exact, a misspelled one in a list, a prop or the progress
 * functions is a compile error.
 */
export type TutorialName = keyof typeof tutorials;
/**
 * The catalogue as its readers see it. Each name is sure to have an entry, so
 * tutorials[name].slides needs no check for undefined. The entries are typed as TutorialEntry and
 * not by their literal contents; otherwise thumbnailImage couldn't be read for an arbitrary name,
 * because the type of identity has no such property. Readonly prevents replacing an entry, but it
 * doesn't reach the fields inside one.
 */
export type Tutorials = Readonly<Record<TutorialName, TutorialEntry>>;

/**
 * The same object under the wider type, not a copy. An assignment without a cast lets the compiler
 * confirm that the two types fit.
 */
const catalogue: Tutorials = tutorials;
/**
 * Only the wide type leaves the module, since the object above isn't exported under its own name.
 * The helpers' index passes this default export on as "tutorials".
 */
export default catalogue;

/**
 * A selection in a fixed order, not derived from the catalogue: blocks and identity have entries
 * but aren't in it. "as const" keeps the exact names and their order in the type, and "satisfies"
 * rejects a name without an entry. It doesn't demand that each tutorial is listed, nor does it
 * notice a name given twice, so a new tutorial has to be added here by hand if it should be in the
 * list.
 */
export const tutorialList = [
  "tavrelIntro",
  "ln",
  "consensusCode",
  "powPos",
  "tickets",
  "staking",
  "lifecycle",
  "consensusVoting",
] as const satisfies readonly TutorialName[];

/** A shorter label for narrow windows. */
export const tutorialShortList = [
  "tavrelIntro",
  "powPos",
  "lifecycle",
  "consensusCode",
] as const satisfies readonly TutorialName[];
