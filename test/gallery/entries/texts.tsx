/*
 * Shows the components that present text: headings, errors and warnings, tabs, a log and a
 * document. Most samples are fixed; only the tabs and the log need a wrapper, because they leave
 * to their parent which tab is active or whether the log is open.
 */
import { useState } from "react";
import {
  Documentation,
  LoadingError,
  Log,
  ShowError,
  ShowWarning,
  Subtitle,
  TabsHeader,
  TruncatedText,
} from "#app/components/shared/index.ts";
import styles from "#test/gallery/gallery.module.css";
import { Sample } from "#test/gallery/Sample.tsx";

const hash = "5f7c8e1d0b6a49f2a3c4d5e6f70819203a4b5c6d7e8f9011223344556677abcd";

/**
 * Built once at load, so the tabs stay the same objects while the active index changes. The icons
 * are class names from the gallery's styles, and each label also makes the text of its panel:
 * "Tickets" gives "The chart of tickets".
 */
const tabs = [
  { label: "Balance", icon: styles.balance },
  { label: "Tickets", icon: styles.tickets },
  { label: "Transactions", icon: styles.transactions },
].map(({ label, icon }) => ({
  label,
  icon,
  component: <div style={{ height: 120, paddingTop: 50 }}>The chart of {label.toLowerCase()}</div>,
}));

const Switched = () => {
  const [index, setIndex] = useState(0);
  return <TabsHeader tabs={tabs} activeTabIndex={index} setActiveTabIndex={setIndex} />;
};

/**
 * Starts open so that the lines are visible at once. Log reports clicks through two separate
 * callbacks, and without both of them it could be closed but not opened again, or the reverse.
 */
const Opened = () => {
  const [isOpen, setOpen] = useState(true);
  // Gives four equal lines, each ending with its own line break.
  const log = "2026-05-01 12:00:00.000 [INF] VAVA: New valid peer 127.0.0.1:9108\n".repeat(4);
  return (
    <Log title="Daemon" log={log} expanded={isOpen} onShowLog={() => setOpen(true)} onHideLog={() => setOpen(false)} />
  );
};

export const title = "Texts";

export default () => (
  <>
    <Sample title="Headings and lines" stacked>
      <Subtitle title="Recent transactions" docUrl="https://docs.example" />
      <ShowError error="The address belongs to another network." />
      <ShowWarning warn="Without the full node some figures come later." />
      <div>
        <TruncatedText text={hash} max={20} showTooltip />
      </div>
    </Sample>
    <Sample title="Small tabs" stacked>
      <Switched />
    </Sample>
    <Sample title="What could not be loaded" bare>
      <LoadingError reload={() => undefined} errorMessageDescription="The server does not answer." cancelButton />
    </Sample>
    <Sample title="A log" wide>
      <Opened />
    </Sample>
    <Sample title="A document" wide>
      <Documentation name="PassphraseInfo" />
    </Sample>
  </>
);
