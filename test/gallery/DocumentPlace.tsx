/** Shows every in-app document as in the application: in the same frame, at the same width, with the same styles. */
import type { ReactNode } from "react";
import { PageBody, StandalonePage, TabbedPage, TitleHeader } from "#app/components/layout/index.ts";
import {
  DocumentationInfoModal,
  type DocumentationInfoModalProps,
  SeedCopyConfirmModal,
  SendFromUnmixedAccountModal,
} from "#app/components/modals/index.ts";
import { SideBar } from "#app/components/SideBar/index.ts";
import { Documentation } from "#app/components/shared/index.ts";
import balances from "#app/components/views/AccountsPage/Accounts/SubtitleInfoIcon/SubtitleInfoIcon.module.css";
import { ConfirmSeedForm } from "#app/components/views/GetStartedPage/CreateWalletPage/ConfirmSeed/ConfirmSeedForm/ConfirmSeedForm.tsx";
import { CopySeed } from "#app/components/views/GetStartedPage/CreateWalletPage/CopySeed/CopySeed.tsx";
import start from "#app/components/views/GetStartedPage/GetStartedPage.module.css";
import { CreateLedgerWalletForm } from "#app/components/views/GetStartedPage/PreCreateWallet/CreateLedgerWalletForm/CreateLedgerWalletForm.tsx";
import { CreateTrezorWalletForm } from "#app/components/views/GetStartedPage/PreCreateWallet/CreateTrezorWalletForm/CreateTrezorWalletForm.tsx";
import { Form as ReleaseNotes } from "#app/components/views/GetStartedPage/ReleaseNotes/Form/Form.tsx";
import { Page as FirstTutorial } from "#app/components/views/GetStartedPage/TutorialPage/Page.tsx";
import settings from "#app/components/views/SettingsPage/GeneralSettingsTab/UISettings/UISettings.module.css";
import {
  type TutorialName,
  TutorialPage,
  tutorials,
} from "#app/components/views/SettingsPage/TutorialsTab/helpers/index.ts";
import tab from "#app/components/views/SettingsPage/TutorialsTab/TutorialsTab.module.css";
import { PagedTutorial } from "#app/components/views/TutorialsPage/PagedTutorial/PagedTutorial.tsx";
import { StandardPage, type TutorialPicture } from "#app/components/views/TutorialsPage/StandardPage/StandardPage.tsx";
import longTutorials from "#app/components/views/TutorialsPage/TutorialsPage.module.css";
import frame from "#app/containers/Wallet/Wallet.module.css";
import styles from "./gallery.module.css";
import { Placed } from "./Placed.tsx";

/**
 * Handler for the callbacks the shown components ask for, so pressing a button or choosing a page
 * through one of them leaves the document where it is.
 */
const nothing = () => undefined;

/**
 * Takes the content class from the Wallet container's own stylesheet, so a change of the frame
 * there reaches these documents too. The dialog entries pass null, to get an empty wallet page
 * behind the dialog.
 */
const InWallet = ({ children }: { children: ReactNode }) => (
  <PageBody>
    <SideBar />
    <div className={frame.content}>{children}</div>
  </PageBody>
);

/**
 * Gives the page a single tab, whose path is the same "/settings" that DocumentPlace passes to
 * Placed for names outside BEFORE_A_WALLET. Change the two together, so that the route and the tab
 * keep matching.
 */
const OnTab = ({ label, children }: { label: string; children: ReactNode }) => (
  <InWallet>
    <TabbedPage
      header={<TitleHeader title={label} iconType="settings" />}
      tabs={[{ label, path: "/settings", content: <div>{children}</div> }]}
    />
  </InWallet>
);

/**
 * Uses the start page's container class instead of the sidebar. Documents framed by this need a
 * matching prefix in BEFORE_A_WALLET, or they get the route of an open wallet.
 */
const AtStart = ({ children }: { children: ReactNode }) => (
  <PageBody getStarted>
    <div className={start.container}>{children}</div>
  </PageBody>
);

/**
 * The props are spread last, so an entry can add a class or a double width, and can also override
 * draggable and onCancelModal.
 */
const InDialog = (props: DocumentationInfoModalProps) => (
  <>
    <InWallet>{null}</InWallet>
    <DocumentationInfoModal draggable onCancelModal={nothing} {...props} />
  </>
);

/**
 * Holds the tutorial at one slide: the index is fixed from outside, and the setters do nothing.
 */
const Slide = ({ tutorial, index }: { tutorial: TutorialName; index: number }) => (
  <OnTab label="Tutorials">
    <div className={tab.container}>
      <TutorialPage
        name={tutorial}
        tutorials={tutorials}
        goBackHistory={nothing}
        activeTabIndex={index}
        setActiveTabIndex={nothing}
        setVisitedTabs={nothing}
      />
    </div>
  </OnTab>
);

/**
 * PagedTutorial gets a single page here, whatever the tutorial's length. The index and count are
 * therefore given after the spread pager, to replace its own values: page 3 of the ticket tutorial
 * is shown with index 2 and count 6. The cast of image turns off the type check, so callers must
 * pass the name of an existing picture.
 */
const LongTutorial = ({
  name,
  image,
  index,
  pageCount,
}: Record<"name" | "image", string> & Record<"index" | "pageCount", number>) => (
  <InWallet>
    <StandalonePage className={longTutorials.walletTutorial}>
      <PagedTutorial
        title={name.startsWith("Staking") ? "Staking" : "Ticket Lifecycle"}
        pages={[
          (pager) => (
            <StandardPage
              {...pager}
              image={image as TutorialPicture}
              docName={name}
              currentPageIndex={index}
              pageCount={pageCount}
            />
          ),
        ]}
      />
    </StandalonePage>
  </InWallet>
);

/**
 * Props for both device forms, in the state before anything is typed: an empty name, no error, and
 * no creation in progress.
 */
const deviceForm = {
  newWalletName: "",
  walletNameError: false,
  hasFailedAttemptName: false,
  onChangeCreateWalletName: nothing,
  isCreating: false,
  // Resolves at once without a wallet, so a form that awaits it simply goes on.
  createWallet: async () => {},
  hideCreateWalletForm: async () => {},
};

/** Documents that appear in a single place. */
const places: Record<string, ReactNode> = {
  BalanceOverviewInfo: <InDialog document="BalanceOverviewInfo" modalClassName={balances.infoFields} double />,
  LNBackupInfo: <InDialog document="LNBackupInfo" double />,
  PassphraseInfo: (
    <AtStart>
      <ConfirmSeedForm
        seedWords={[]}
        topError=""
        allWordsHaveBeenSelected={false}
        onSeedButtonClick={nothing}
        error={undefined}
        setPassPhrase={nothing}
        onCreateWallet={nothing}
        isValid={false}
        sendBack={nothing}
      />
    </AtStart>
  ),
  SeedCopyWarning: (
    <>
      <AtStart>{null}</AtStart>
      <SeedCopyConfirmModal show onSubmit={nothing} onCancelModal={nothing} />
    </>
  ),
  SendFromUnmixedInfo: (
    <>
      <InWallet>{null}</InWallet>
      <SendFromUnmixedAccountModal show onSubmit={nothing} onCancelModal={nothing} />
    </>
  ),
  TavrelConstitution: <InDialog document="TavrelConstitution" double />,
  UIAnimationsInfo: <InDialog document="UIAnimationsInfo" modalClassName={settings.hasWarning} />,
  WalletCreationWarning: (
    <AtStart>
      <CopySeed
        mnemonic={"adroitness bifocals ".repeat(17).trim().split(" ").slice(1).join(" ")}
        sendContinue={nothing}
        sendBack={nothing}
      />
    </AtStart>
  ),
};

/** Documents that are part of a page, without a dialog. */
const ON_PAGES = /^(DexNotes|MixerIntroduction|Trezor(?!WalletCreation).*)$/;

/**
 * The first check that succeeds decides: an entry in places, a name prefix, a tutorial's slide,
 * ON_PAGES, and finally a dialog. The order matters where checks overlap. A slide whose name
 * starts with Trezor, for example, is found among the tutorials before ON_PAGES could claim it.
 */
const placeOf = (name: string): ReactNode => {
  if (places[name]) return places[name];
  // Reads the digits at the end of the name, so "03" becomes 3. Without such digits this is NaN,
  // which does no harm as long as only the numbered tutorials below use it.
  const number = Number(name.match(/\d+$/)?.[0]);
  if (name.startsWith("GetStartedTutorial")) {
    return (
      <FirstTutorial
        tutorialStep={number - 1}
        onNextTutorialStep={nothing}
        onGoToStep={nothing}
        finishTutorial={nothing}
      />
    );
  }
  // Both pages share one picture, unlike the ticket tutorial, where each page has its own.
  if (name.startsWith("StakingTutorial"))
    return <LongTutorial name={name} image="staking01" index={number - 1} pageCount={2} />;
  if (name.startsWith("TicketLifecycleTutorial")) {
    // The zero in the picture's name is literal, so this fits page numbers of one digit: 3 gives
    // lifecycle03.
    return <LongTutorial name={name} image={`lifecycle0${number}`} index={number - 1} pageCount={6} />;
  }
  if (name.startsWith("ReleaseNote")) {
    // Collects each run of digits as text. A name ending in 1_6_0 gives the version 1.6.0 and the
    // image class v160.
    const digits = name.match(/\d+/g) ?? [];
    // This release has no class of its own name here and takes v130, while its version still reads
    // 1.3.1.
    const image = name === "ReleaseNote1_3_1" ? "v130" : `v${digits.join("")}`;
    const release = { docName: name, version: digits.join("."), imgClassName: image };
    return (
      <AtStart>
        <ReleaseNotes {...release} onSendBack={nothing} onNewerVersion={nothing} onOlderVersion={nothing} />
      </AtStart>
    );
  }
  // The form isn't told the document's name, so all names with this prefix lead to the same form.
  if (name.startsWith("PreCreateLedger"))
    return (
      <AtStart>
        <CreateLedgerWalletForm {...deviceForm} />
      </AtStart>
    );
  if (name.startsWith("PreCreateTrezor"))
    return (
      <AtStart>
        <CreateTrezorWalletForm {...deviceForm} />
      </AtStart>
    );
  // Searches the slides of each tutorial for the document and shows the first match.
  // Object.entries widens the keys to string, hence the cast.
  for (const [tutorial, { slides }] of Object.entries(tutorials)) {
    const index = slides.findIndex(({ doc }) => doc === name);
    if (index >= 0) return <Slide tutorial={tutorial as TutorialName} index={index} />;
  }
  // Names starting with TrezorWalletCreation are excluded by the pattern's lookahead, and go on to
  // the dialog below.
  if (ON_PAGES.test(name))
    return (
      <OnTab label="Document">
        <Documentation name={name} />
      </OnTab>
    );
  // A name that no check recognizes lands here, so a new document needs an entry above only if it
  // belongs elsewhere or its dialog needs other props.
  return <InDialog document={name} />;
};

/**
 * Matches beginnings of names, and has to cover each document that placeOf shows with AtStart or
 * FirstTutorial.
 */
const BEFORE_A_WALLET = /^(GetStarted|PassphraseInfo|PreCreate|ReleaseNote|Seed|WalletCreation)/;

/**
 * Chooses the route by the name, then the surroundings by placeOf. The modal-portal element is
 * part of the same tree, so each placed document brings its own.
 */
export const DocumentPlace = ({ name }: { name: string }) => (
  <Placed path={BEFORE_A_WALLET.test(name) ? "/getstarted/initial" : "/settings"}>
    {placeOf(name)}
    <div id="modal-portal" className={styles.dialogs} />
  </Placed>
);
