/*
 * Shows the controls for buying tickets: the chooser of a voting service provider, the ticket
 * counter, and the switch and settings of the auto-buyer. The choosers share one list of made-up
 * providers, while the counter and the settings dialog sit in small wrappers that keep their
 * state. Nothing is bought, as the handlers only change that state.
 */
import { useState } from "react";
import { AutoBuyerSwitch, KeyBlueButton } from "#app/components/buttons/index.ts";
import { NumTicketsInput, VSPSelect } from "#app/components/inputs/index.ts";
import { type AutoBuyerEntries, AutoBuyerSettingsModal } from "#app/components/modals/index.ts";
import type { AvailableVSP } from "#app/reducers/vsp.ts";
import { Sample } from "#test/gallery/Sample.tsx";

/**
 * The host also serves as label and value, so hosts must differ for the options to be told apart.
 * The outdated argument sets the flag and the version together: listed("old.example", 0.5, true)
 * reports version 1.0.0, the others 1.3.0.
 */
const listed = (host: string, feepercentage: number, outdated = false): AvailableVSP => ({
  host,
  label: host,
  value: host,
  outdated,
  vspData: { network: "testnet", ballotdversion: outdated ? "1.0.0" : "1.3.0", feepercentage, closed: false },
});

/**
 * The 120 equal letters in a row offer no hyphen or dot to break at, which puts the layout of the
 * chooser to the test.
 */
const longHost = `a-very-long-name-of-a-voting-service-provider.${"a".repeat(120)}.somewhere-far-away.example`;

const vsps = [listed("vsp.stakeharbour.example", 1), listed("old.example", 0.5, true), listed(longHost, 2.5)];

const Counted = ({ invalid }: { invalid?: boolean }) => {
  // The prop only picks the first count, 40 or 1. The error is not worked out from the count, so
  // it remains when the number is lowered.
  const [count, setCount] = useState(invalid ? 40 : 1);
  // Typed text that gives NaN or 0 keeps the old count: "12" sets 12, while "abc", "0" and an
  // emptied field change nothing. The button for less stops at 1.
  return (
    <NumTicketsInput
      label="Amount"
      numTickets={count}
      incrementNumTickets={() => setCount(count + 1)}
      decrementNumTickets={() => setCount(Math.max(1, count - 1))}
      onChangeNumTickets={(typed) => setCount(Number(typed) || count)}
      invalid={invalid}
      invalidMessage="Not enough funds"
      showErrors
      hideIcons
    />
  );
};

const AutoBuyerSettings = () => {
  const [isShown, setShown] = useState(false);
  // Starts empty, so the dialog first gets none of these values. A state setter replaces the whole
  // object, hence each handler copies the earlier entries; without that, choosing an account would
  // drop the balance to maintain.
  const [entries, setEntries] = useState<AutoBuyerEntries>({});
  // Hiding the dialog leaves the entries alone, since they belong to this component, and they are
  // passed in again when it is next shown.
  return (
    <>
      <KeyBlueButton onClick={() => setShown(true)}>Auto-buyer settings</KeyBlueButton>
      <AutoBuyerSettingsModal
        {...entries}
        show={isShown}
        clicked
        isValid={false}
        onSubmit={() => setShown(false)}
        onCancelModal={() => setShown(false)}
        setBalanceToMaintain={(balanceToMaintain) => setEntries({ ...entries, balanceToMaintain })}
        setAccount={(account) => setEntries({ ...entries, account })}
        setMaxFeePercentage={(maxFeePercentage) => setEntries({ ...entries, maxFeePercentage })}
      />
    </>
  );
};

export const title = "Staking";

/**
 * The hosts slow.example and late.example are not in the list of options, and the last chooser of
 * that sample has no list at all.
 */
export default () => (
  <>
    <Sample title="VSP chooser" wide top>
      <VSPSelect options={vsps} />
      <VSPSelect options={vsps} value={{ host: "vsp.stakeharbour.example", pubkey: "key" }} />
      <VSPSelect options={vsps} value={{ host: longHost, pubkey: "key" }} />
      <VSPSelect
        options={vsps}
        value={{ host: "vsp.stakeharbour.example", pubkey: "key" }}
        selectWithBigFont
        isDisabled
      />
    </Sample>
    <Sample title="VSP chooser, asking and refused" wide top>
      <VSPSelect options={vsps} value={{ host: "slow.example" }} />
      <VSPSelect options={vsps} value={{ host: "late.example" }} />
      <VSPSelect options={undefined} />
    </Sample>
    <Sample title="Number of tickets" wide>
      <Counted />
      <Counted invalid />
    </Sample>
    <Sample title="Auto-buyer" wide>
      <AutoBuyerSwitch />
      <AutoBuyerSwitch enabled />
      <AutoBuyerSwitch disabled />
      <AutoBuyerSettings />
    </Sample>
  </>
);
