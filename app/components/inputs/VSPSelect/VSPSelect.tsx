import { useEffect, useEffectEvent, useRef, useState } from "react";
import { useIntl } from "react-intl";
import type { SelectedVSP } from "#app/constants/config.ts";
import { classNames, Tooltip } from "#app/du-do/index.ts";
import { isFocusLost } from "#app/helpers/dom.ts";
import { T } from "#app/i18n/T.tsx";
import type { AvailableVSP } from "#app/reducers/vsp.ts";
import { Select, type SelectProps } from "../Select/Select.tsx";
import { getError } from "./getError.tsx";
import { type OfferedVSP, typedVSP, useVSPSelect } from "./hooks.ts";
import styles from "./VSPSelect.module.css";

/** The row with the typing hint has no VSP. */
type Row = { label: string; value?: OfferedVSP; isDisabled?: boolean };

export type VSPSelectProps = {
  /** The VSPs in the list; it may be empty, but must be passed. */
  options: readonly AvailableVSP[] | undefined;
  /** The initial VSP. */
  value?: SelectedVSP | null;
  /** Called with a VSP once its public key is known, and with undefined as soon as another one is requested. */
  onChange?: (vsp: SelectedVSP | undefined) => void;
  /** Called with the fee of each chosen VSP, or with undefined if it is unknown. */
  setVspFee?: (feePercentage?: number) => void;
} & Pick<SelectProps<Row>, "isDisabled" | "selectWithBigFont" | "ariaLabelledBy" | "id" | "className">;

/** Removes the scheme and path of a pasted URL. */
const cleaned = (text: string): string =>
  text
    .trim()
    .replace(/https?:\/\/?/i, "")
    .replace(/\/$/, "");

const rowOf = (vsp: OfferedVSP): Row => ({ label: vsp.host, value: vsp, isDisabled: Boolean(vsp.outdated) });

/** A listed VSP with the information that helps to choose it. */
const ListedHost = ({ host, outdated, vspData }: OfferedVSP) => (
  <Tooltip
    placement="right"
    className={styles.tooltip}
    contentClassName={styles.tooltipContent}
    content={
      outdated ? (
        <T id="vsp.outdated" m="Out of date" />
      ) : vspData?.feepercentage === undefined ? (
        <T id="vsp.feeUnknown" m="Fee: unknown" />
      ) : (
        <T id="vsp.feeTooltip" m="Fee: {feePercentage} %" values={{ feePercentage: String(vspData.feepercentage) }} />
      )
    }
  >
    <span className={classNames(styles.host, outdated && styles.outdated)}>{host}</span>
  </Tooltip>
);

/** Selects one of the listed voting service providers, or any other by its host. */
export const VSPSelect = ({
  options,
  value,
  onChange,
  setVspFee,
  className,
  id,
  ariaLabelledBy,
  ...props
}: VSPSelectProps) => {
  const { formatMessage } = useIntl();
  const { send, state, selectedOption, vspInfo, availableVSPs } = useVSPSelect(options, value, setVspFee);
  const [newOption, setNewOption] = useState("");
  const [newOptions, setNewOptions] = useState<readonly Row[]>([]);
  /** Counts the choices. It is used as a key, so that each choice mounts the control again and clears its text. */
  const [clearings, setClearings] = useState(0);
  const [hasChosen, setChosen] = useState(false);
  const offered = options ?? availableVSPs;

  const isReported = useRef(false);
  const report = useEffectEvent((info: SelectedVSP | undefined) => {
    const known = info?.pubkey ? info : undefined;
    if (known || isReported.current) onChange?.(known);
    isReported.current = Boolean(known);
  });
  useEffect(() => report(vspInfo), [vspInfo]);

  const choose = (vsp?: OfferedVSP) => {
    if (!vsp?.host) return;
    setClearings(0);
    setChosen(true);
    send({ type: state.matches("failure") ? "RETRY" : "FETCH", value: vsp });
  };
  const clear = () => {
    setNewOption("");
    setClearings(clearings + 1);
  };
  const create = (text: string) => {
    const row = rowOf(typedVSP(cleaned(text)));
    setNewOptions((rows) => [...rows.filter(({ label }) => label !== row.label), row]);
    choose(row.value);
  };

  if (state.matches("loading")) {
    return (
      <div className={classNames(styles.container, styles.loading, className)} role="status">
        <T id="vspselct.loading" m="Loading" />
      </div>
    );
  }
  const problem = state.matches("failure")
    ? getError(state.context.error)
    : vspInfo &&
      !vspInfo.pubkey && <T id="vsp.select.noPubkey" m="This VSP has no public key. Please select another one." />;
  const placeholder = formatMessage({ id: "selectStakepool.placeholder", defaultMessage: "Select VSP..." });
  const prompt = { label: formatMessage({ id: "vsp.addNewPromptEmpty", defaultMessage: "Type to add new VSP" }) };
  return (
    <div className={classNames(styles.container, className)}>
      <Select<Row>
        {...props}
        key={clearings}
        // the control is replaced for a moment after a choice, and would lose the focus
        autoFocus={clearings > 0 || (hasChosen && isFocusLost())}
        id={id}
        ariaLabelledBy={ariaLabelledBy}
        aria-label={id || ariaLabelledBy ? undefined : placeholder}
        placeholder={placeholder}
        value={selectedOption && rowOf(selectedOption)}
        options={offered && [prompt, ...newOptions, ...offered.map(rowOf)]}
        getOptionValue={(row) => row.value?.host ?? ""}
        formatOptionLabel={(row, { context }) =>
          context === "menu" && row.value?.vspData ? (
            <ListedHost {...row.value} />
          ) : (
            <span className={styles.host}>{row.label}</span>
          )
        }
        onChange={(row) => (row ? choose(row.value) : clear())}
        isSearchable
        isClearable={newOption !== ""}
        onInputChange={(text) => setNewOption(cleaned(text))}
        isCreatable
        isValidNewOption={(text) => cleaned(text) !== ""}
        formatCreateLabel={cleaned}
        onCreateOption={create}
      />
      {problem && (
        <div className={styles.error} role="alert">
          {problem}
        </div>
      )}
    </div>
  );
};
