/*
 * Shows the app's input fields filled, empty, in error, in success and disabled. The fields are
 * controlled, so something has to hold what is typed: Kept does so for strings and Amount for
 * amounts, and both pass the value down and take changes back. Fields that are not meant to change
 * get a fixed value instead. Validity is set by hand through props; nothing here checks an entry.
 */
import { type ReactNode, useState } from "react";
import {
  AddressInput,
  FileBrowserFilters,
  FloatInput,
  InlineField,
  IntegerInput,
  LanguageSelectInput,
  PassphraseModalField,
  PasswordInput,
  PathBrowseInput,
  SettingsInput,
  SettingsTextInput,
  TavInput,
  TextInput,
  type TypedAmount,
} from "#app/components/inputs/index.ts";
import { locales } from "#app/i18n/locales/index.ts";
import { Sample } from "#test/gallery/Sample.tsx";

/**
 * Holds one string for whichever field its child function draws. Typing calls set, the state
 * changes, and the function runs again with the new text, so the hook need not be repeated for
 * each field.
 */
const Kept = ({
  first,
  children,
}: {
  first: string;
  /**
   * The child is a function, not an element. Its setter takes the bare string, so fields that
   * report an event must unpack target.value first, whereas PathBrowseInput can be given set as it
   * is.
   */
  children: (text: string, set: (text: string) => void) => ReactNode;
}) => {
  // first counts only when the component mounts; a later change of that prop would not replace the
  // text.
  const [text, setText] = useState(first);
  return <div style={{ flex: "1 1 22rem" }}>{children(text, setText)}</div>;
};

/**
 * Separate from Kept because an amount is not a string: it may be null, as in the sample that
 * starts empty. TavInput reports an object, of which only atomValue is kept and fed back as the
 * amount.
 */
const Amount = ({ first }: { first: TypedAmount }) => {
  const [amount, setAmount] = useState(first);
  return (
    <div style={{ flex: "1 1 22rem" }}>
      <TavInput
        label="Amount"
        placeholder="Amount"
        amount={amount}
        onChangeAmount={({ atomValue }) => setAmount(atomValue)}
        newBiggerFontStyle
        required
      />
    </div>
  );
};

/**
 * The selector below reads these fields by name through valueKey="network" and labelKey="name", so
 * renaming a field means changing those props too. Its starting value "mainnet" has to match a
 * network here.
 */
const networks = [
  { network: "mainnet", name: "Mainnet" },
  { network: "testnet", name: "Testnet" },
];

export const title = "Inputs";

/**
 * The two address samples differ only in their last character, and their error and success states
 * come from the props alone. In the selectors, "option &&" guards against a change that carries no
 * option: the previous choice then stays, where reading a field of null would throw. What is
 * stored is the option's key, not the option itself. The fixed text fields are readOnly or have an
 * empty handler, since React warns about a value that has neither.
 */
export default () => (
  <>
    <Sample title="Texts" wide top>
      <Kept first="Savings">
        {(text, set) => <TextInput label="Account Name" value={text} onChange={({ target }) => set(target.value)} />}
      </Kept>
      <Kept first="">
        {(text, set) => (
          <TextInput
            label="Account Name"
            placeholder="Choose a name"
            value={text}
            onChange={({ target }) => set(target.value)}
            required
            showErrors
          />
        )}
      </Kept>
      <Kept first="TsfDLrRkk9ciUuwfp2b8PawwnukYD7yAjGx">
        {(text, set) => (
          <AddressInput
            label="Send to"
            value={text}
            onChange={({ target }) => set(target.value)}
            invalid
            invalidMessage="Please enter a valid address"
            showErrors
          />
        )}
      </Kept>
      <Kept first="TsfDLrRkk9ciUuwfp2b8PawwnukYD7yAjGd">
        {(text, set) => (
          <AddressInput
            label="Address"
            value={text}
            onChange={({ target }) => set(target.value)}
            showSuccess
            successMessage="Owned address, account default"
          />
        )}
      </Kept>
    </Sample>
    <Sample title="Amounts and numbers" wide top>
      <Amount first={1_250_000_000} />
      <Amount first={null} />
      <Kept first="5">
        {(text, set) => (
          <FloatInput
            label="Maximum Fee"
            value={text}
            unit="%"
            onChange={({ target }) => set(target.value)}
            newBiggerFontStyle
          />
        )}
      </Kept>
      <Kept first="20">
        {(text, set) => <IntegerInput label="Gap Limit" value={text} onChange={({ target }) => set(target.value)} />}
      </Kept>
    </Sample>
    <Sample title="Secrets and paths" wide top>
      <Kept first="secret">
        {(text, set) => (
          <PasswordInput label="Private Passphrase" value={text} onChange={({ target }) => set(target.value)} />
        )}
      </Kept>
      <Kept first="/home/ada/export.csv">
        {(text, set) => (
          <PathBrowseInput label="Destination" save filters={[FileBrowserFilters.csv]} value={text} onChange={set} />
        )}
      </Kept>
      <div style={{ flex: "1 1 22rem" }}>
        <SettingsTextInput label="SPV Connect" value="127.0.0.1:9108" onChange={() => {}} />
      </div>
      <div style={{ flex: "1 1 22rem" }}>
        <TextInput label="Not now" value="127.0.0.1" disabled readOnly />
      </div>
    </Sample>
    <Sample title="Choices" wide top>
      <Kept first="mainnet">
        {(network, set) => (
          <SettingsInput
            aria-label="Network"
            value={network}
            options={networks}
            valueKey="network"
            labelKey="name"
            onChange={(option) => option && set(option.network)}
          />
        )}
      </Kept>
      <Kept first="ja">
        {(key, set) => (
          <LanguageSelectInput
            aria-label="Language"
            value={key}
            options={locales}
            valueKey="key"
            labelKey="description"
            onChange={(option) => option && set(option.key)}
          />
        )}
      </Kept>
      <Kept first="pt-BR">
        {(key, set) => (
          <LanguageSelectInput
            aria-label="Language in a large font"
            value={key}
            options={locales}
            valueKey="key"
            labelKey="description"
            onChange={(option) => option && set(option.key)}
            selectWithBigFont
          />
        )}
      </Kept>
    </Sample>
    <Sample title="Fields in rows" stacked wide>
      <PassphraseModalField label="Device label">
        <TextInput aria-label="Device label" value="My device" readOnly />
      </PassphraseModalField>
      <InlineField label="Gap limit">
        <IntegerInput value="20" readOnly />
      </InlineField>
    </Sample>
  </>
);
