/*
 * Shows the basic controls of the du-do library, each in several states. Controls that should
 * react to the user are wrapped in Kept, which holds the value and hands it to a render function
 * together with its setter. The others have fixed props and stay as they are. The lists above the
 * page feed the samples, and some are used by more than one of them.
 */
import { type ReactNode, useState } from "react";
import {
  Button,
  ButtonIcon,
  Checkbox,
  CopyableText,
  Icon,
  type IconType,
  Link,
  Message,
  NumberInput,
  Paginator,
  RadioButtonGroup,
  Select,
  Slider,
  Spinner,
  StatusBar,
  StatusTag,
  type StatusTagType,
  Tab,
  Table,
  Tabs,
  Text,
  TextHighlighted,
  TextInput,
  Toggle,
  Tooltip,
} from "#app/du-do/index.ts";
import { Sample } from "#test/gallery/Sample.tsx";

/** A control that stores its own value. */
const Kept = <Value,>({
  first,
  children,
}: {
  /**
   * Read on the first render only. It also determines the type of the value: [20, 70] is inferred
   * as a list of numbers rather than a pair, which is why the range sample gives both parts a
   * default of 0.
   */
  first: Value;
  /**
   * A function instead of elements, because the control inside needs the current value. It is
   * called during Kept's own render, so a change renders this one control again and not the whole
   * page. Hooks used in it would count as hooks of Kept.
   */
  children: (value: Value, set: (value: Value) => void) => ReactNode;
}) => {
  // React calls a function passed to useState or to its setter instead of storing it, so Value
  // must not be a function type.
  const [value, setValue] = useState(first);
  return children(value, setValue);
};

/**
 * The names also serve as React keys, so each may appear once.
 */
const icons: IconType[] = [
  "accounts",
  "copyToClipboard",
  "create",
  "delete",
  "edit",
  "ledger",
  "ln",
  "privacy",
  "qr",
  "refresh",
  "restore",
  "search",
  "tavrelLogo",
  "trezor",
  "wallet",
  "watchOnly",
];

/**
 * Each tag shows its type's name as its text, which makes a style easy to find by looking at the
 * page.
 */
const tags: StatusTagType[] = [
  "greenCheck",
  "bluePending",
  "blueTime",
  "blackTime",
  "yellowTime",
  "blueNegative",
  "grayNegative",
  "orangeNegativeCircled",
];

/**
 * The last choice has no description, to show that case. The disabled group takes the first two
 * with slice(0, 2), so the order matters: a choice put in front would push "No", the selected
 * value, out of that group if two came before it.
 */
const choices = [
  { value: "yes", label: "Yes", description: "Change the rule" },
  { value: "no", label: "No", description: "Keep it as it is" },
  { value: "abstain", label: "Abstain" },
];

/**
 * Select takes a whole option as its value, not just the number, so the samples pass elements of
 * this same list: accounts[0] is "Default", and accounts[2] is "Mixed".
 */
const accounts = [
  { value: 1, label: "Default" },
  { value: 2, label: "Savings" },
  { value: 3, label: "Mixed" },
];

/**
 * A text of 64 characters without a space, to show how copying, highlighting and the table deal
 * with long values. The table adds ":0" and ":1" to make two different outputs of it.
 */
const hash = "5f7c8e1d0b6a49f2a3c4d5e6f70819203a4b5c6d7e8f9011223344556677abcd";

export const title = "Controls";

/**
 * The sliders and number fields share one pair, and each handler replaces its half and keeps the
 * other: moving the first handle to 30 turns [20, 70] into [30, 70]. An emptied number field
 * counts as 0, because Number("") is 0. The account select ignores an empty choice, so its value
 * stays an option. Tab indexes start at zero, so the vertical tabs open on "Transactions". In the
 * vote bar, the text 542 is written by hand as 412 + 130 and must follow those amounts. Fields
 * with a fixed value are readOnly or disabled, since React warns about a value without a change
 * handler.
 */
export default () => (
  <>
    <Sample title="Button">
      <Button>Primary</Button>
      <Button kind="secondary">Secondary</Button>
      <Button kind="disabled">Disabled</Button>
      <Button loading>Loading</Button>
      <Button size="sm">Small</Button>
    </Sample>
    <Sample title="Switch, check boxes, busy marks">
      <Kept first={true}>{(on, set) => <Toggle toggled={on} onToggle={() => set(!on)} aria-label="Switch" />}</Kept>
      <Toggle toggled={false} disabled aria-label="Disabled switch" />
      <Kept first={true}>{(on, set) => <Checkbox label="Remember this" checked={on} onChange={() => set(!on)} />}</Kept>
      <Checkbox label="Not now" disabled />
      <Spinner />
    </Sample>
    <Sample title="Text fields" wide top>
      <Kept first="Savings">
        {(text, set) => <TextInput label="Account name" value={text} onChange={({ target }) => set(target.value)} />}
      </Kept>
      <TextInput label="Empty" placeholder="Account name" readOnly />
      <TextInput label="Passphrase" type="password" value="secret" readOnly />
      <TextInput label="Address" value="Ts-no-address" error="This is no address" readOnly />
      <TextInput label="Address" value="TsfDLrRkk9ciUuwfp2b8PawwnukYD7yAjGd" success="This address is yours" readOnly />
      <TextInput label="Amount" value="12.5" disabled>
        <span>TAV</span>
      </TextInput>
    </Sample>
    <Sample title="Select" wide>
      <Kept first={accounts[0]}>
        {(chosen, set) => (
          <div style={{ width: 260 }}>
            <Select
              aria-label="Account"
              options={accounts}
              value={chosen}
              onChange={(option) => option && set(option)}
            />
          </div>
        )}
      </Kept>
      <div style={{ width: 260 }}>
        <Select aria-label="Searchable" options={accounts} isSearchable isClearable placeholder="Search an account" />
      </div>
      <div style={{ width: 260 }}>
        <Select aria-label="Disabled" options={accounts} value={accounts[2]} isDisabled />
      </div>
    </Sample>
    <Sample title="Radio buttons" stacked>
      <Kept first="yes">
        {(value, set) => (
          <RadioButtonGroup
            aria-label="Vote"
            options={choices}
            value={value}
            onChange={(option) => set(option.value)}
          />
        )}
      </Kept>
      <RadioButtonGroup
        aria-label="Finished vote"
        options={choices.slice(0, 2)}
        value="no"
        onChange={() => {}}
        disabled
      />
    </Sample>
    <Sample title="Range and numbers" stacked>
      <Kept first={[20, 70]}>
        {([from = 0, to = 0], set) => (
          <>
            <Slider
              double
              min={0}
              max={100}
              handles={[
                { value: from, onChange: (value) => set([value, to]) },
                { value: to, onChange: (value) => set([from, value]) },
              ]}
            />
            <div style={{ display: "flex", justifyContent: "space-between" }}>
              <NumberInput
                aria-label="From"
                value={from}
                min={0}
                onChange={({ target }) => set([Number(target.value), to])}
              />
              <NumberInput
                aria-label="To"
                value={to}
                min={0}
                onChange={({ target }) => set([from, Number(target.value)])}
              />
            </div>
          </>
        )}
      </Kept>
    </Sample>
    <Sample title="Tabs">
      <Kept first={0}>
        {(index, set) => (
          <Tabs activeTabIndex={index} onSelectTab={set} contentAnimation="slide" aria-label="Horizontal">
            {["Send", "Receive", "History"].map((label) => (
              <Tab key={label} label={label}>
                <p>What belongs to “{label}”.</p>
              </Tab>
            ))}
          </Tabs>
        )}
      </Kept>
    </Sample>
    <Sample title="Vertical tabs">
      <Kept first={1}>
        {(index, set) => (
          <Tabs activeTabIndex={index} onSelectTab={set} mode="vertical" aria-label="Vertical">
            {["Overview", "Transactions", "Governance"].map((label) => (
              <Tab key={label} label={label} />
            ))}
          </Tabs>
        )}
      </Kept>
    </Sample>
    <Sample title="Icons, and buttons that are icons" wide>
      {icons.map((type) => (
        <Icon key={type} type={type} />
      ))}
      <ButtonIcon type="searchBlock" />
      <ButtonIcon type="info" />
      <ButtonIcon type="copyToClipboard" iconBackgroundColor="var(--accent-blue)" />
      <ButtonIcon type="create" iconBackgroundColor="var(--light-blue)" iconColor="var(--accent-blue)">
        Create a wallet
      </ButtonIcon>
      <ButtonIcon type="refresh" disabled />
    </Sample>
    <Sample title="Status" wide>
      {tags.map((type) => (
        <StatusTag key={type} type={type} text={type} />
      ))}
    </Sample>
    <Sample title="Shares" stacked>
      <StatusBar
        max={1000}
        status={[
          { label: "yes", amount: 412, color: "var(--vote-yes-color)" },
          { label: "no", amount: 130, color: "var(--vote-no-color)" },
        ]}
        renderStatusInfoComponent={
          <>
            <Text size="small">542</Text>
            <Text size="small">/1000 votes</Text>
          </>
        }
        showMarker={false}
      />
      <StatusBar
        layout="balance"
        status={[
          { label: "Local", amount: 600, color: "var(--accent-blue)" },
          { label: "Remote", amount: 400, color: "var(--accent-color)" },
        ]}
      />
    </Sample>
    <Sample title="Messages" stacked>
      <Message>Mixing goes on while the window is closed to the tray.</Message>
      <Message kind="success">The wallet is in step with the chain.</Message>
      <Message kind="warning">Write down your seed, and keep the copy safe.</Message>
    </Sample>
    <Sample title="Texts">
      <CopyableText>{hash}</CopyableText>
      <TextHighlighted truncate={false}>{hash}</TextHighlighted>
      <Text size="small">small</Text>
      <Text>normal</Text>
      <Text size="large">large</Text>
      <Link onClick={() => {}}>A link</Link>
      <Tooltip content="It stands beside what it explains.">
        <Link>With a tooltip</Link>
      </Tooltip>
    </Sample>
    <Sample title="Pages">
      <Paginator pageCount={9} initialPage={3} onPageChange={() => {}} />
    </Sample>
    <Sample title="Table" wide stacked>
      <Table
        headers={{ output: "UTXO", value: "Value" }}
        data={[
          { output: `${hash}:0`, value: "12.00 TAV" },
          { output: `${hash}:1`, value: "0.50 TAV" },
        ]}
      />
    </Sample>
  </>
);
