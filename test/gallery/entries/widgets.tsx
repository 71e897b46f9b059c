/*
 * Shows the small shared widgets: things that open, texts and links, the buttons that end a
 * dialog, tables of details and a raw transaction. Nearly all are rendered directly with fixed
 * props; only the accordion needs a wrapper to remember whether it is open. One raw transaction
 * supplies both its own sample and the long values in the tables.
 */
import { type ReactNode, useState } from "react";
import { CvUiButton } from "#app/components/buttons/index.ts";
import { ButtonsToolbar } from "#app/components/shared/ButtonsToolbar/index.ts";
import { Collapse } from "#app/components/shared/Collapse/index.ts";
import { CopyableText } from "#app/components/shared/CopyableText/index.ts";
import { DetailsTable } from "#app/components/shared/DetailsTable/index.ts";
import { ExternalButton } from "#app/components/shared/ExternalButton/index.ts";
import { ExternalLink } from "#app/components/shared/ExternalLink/index.ts";
import { FormattedRelative } from "#app/components/shared/FormattedRelative/index.ts";
import { UnselectableText } from "#app/components/shared/UnselectableText/index.ts";
import { UnsignedTx } from "#app/components/shared/UnsignedTx/index.ts";
import { VerticalAccordion } from "#app/components/shared/VericalAccordion/index.ts";
import { WatchOnlyWarnNotification } from "#app/components/shared/WatchOnlyWarnNotification/index.ts";
import { Sample } from "#test/gallery/Sample.tsx";

const rawTx =
  "0100000001e68bcb9222c7f6336e865c81d7fd3e4b3244cd83998ac9767efcb355b3cd295e0200000000ffffffff01c0d4010000000000" +
  "00001976a914f14f995cf1cdb9ad7d8b9d4d2b4d0f3f4e4ad2c888ac00000000000000000100000000000000000000000000000000";

/**
 * The rows cover the forms a value can take: plain, shortened with a link, shortened with copying,
 * and a nested list. The channel point has 66 characters, 64 from the slice plus ":1", against a
 * limit of 10. Both tables get this same array, so a changed row shows in each.
 */
const details = [
  { label: "State", value: "Open" },
  { label: "Channel point", value: `${rawTx.slice(0, 64)}:1`, truncate: 10, href: "https://explorer.example" },
  { label: "Invoice hash", value: rawTx.slice(0, 64), truncate: 40, copyable: true },
  {
    label: "Peer",
    value: [
      { label: "Alias", value: "mountain hut" },
      { label: "Capacity", value: 1200 },
    ],
  },
];

/**
 * Takes out the prop that only matters here, so that VerticalAccordion receives just the header
 * and the disabled flag. The open state and its handler come after the spread and would therefore
 * win over props of the same name.
 */
const Accordion = ({ first, ...props }: { first: boolean; header: ReactNode; disabled?: boolean }) => {
  // Read only at the first rendering; afterwards the toggle alone decides.
  const [isOpen, setOpen] = useState(first);
  return (
    <VerticalAccordion {...props} show={isOpen} onToggleAccordion={() => setOpen(!isOpen)}>
      <p>Total 12.5 TAV, of which 4 TAV are locked by tickets.</p>
    </VerticalAccordion>
  );
};

export const title = "Widgets";

/**
 * Both times are reckoned from the moment of rendering, so the texts don't age with the sample:
 * 150,000 ms is two and a half minutes ago, and 90,000,000 ms is 25 hours ahead. Only the first is
 * given an update interval, of one second.
 */
export default () => (
  <>
    <Sample title="What opens" stacked>
      <Accordion first={true} header="An open accordion" />
      <Accordion first={false} header="A closed one" />
      <Accordion first={false} header="One that stays closed" disabled />
      <Collapse header="Why is there a fee?" content="A transaction competes with others for its place in a block." />
      <Collapse isInfo header="What is a UTXO?" content="A coin that came to the wallet and has not been spent yet." />
    </Sample>
    <Sample title="Texts and links" stacked>
      <div>
        <CopyableText>TsfDLrRkk9ciUuwfp2b8PawwnukYD7yAjGd</CopyableText>
      </div>
      <UnselectableText>These words can be read, but not copied.</UnselectableText>
      <span>
        The newest block came <FormattedRelative value={new Date(Date.now() - 150_000)} updateInterval={1000} />, its
        ticket votes <FormattedRelative value={new Date(Date.now() + 90_000_000)} />.
      </span>
      <ExternalLink href="https://explorer.example">In the block explorer</ExternalLink>
      <div>
        <ExternalButton href="https://explorer.example">Explore</ExternalButton>
      </div>
    </Sample>
    <Sample title="How a dialog ends" stacked>
      <ButtonsToolbar isValid={false} />
      <ButtonsToolbar submitLabel="Rename" />
      <ButtonsToolbar loading />
    </Sample>
    <Sample title="DetailsTable" wide stacked>
      <DetailsTable title="Details" data={details} />
      <DetailsTable title="More details" data={details} expandable />
    </Sample>
    <Sample title="Off, and why">
      <WatchOnlyWarnNotification isActive>
        <CvUiButton disabled>Change passphrase</CvUiButton>
      </WatchOnlyWarnNotification>
    </Sample>
    <Sample title="An unsigned transaction" wide>
      <UnsignedTx title="Unsigned Raw Transaction:" tx={rawTx} />
    </Sample>
  </>
);
