/** The fields of all forms. Their callers keep what they hold. */
export { AddressInput } from "./AddressInput/AddressInput.tsx";
export { FloatInput, type FloatInputProps } from "./FloatInput/FloatInput.tsx";
export { InlineField } from "./InlineField/InlineField.tsx";
export { Input, type InputChange, type InputProps, TextInput } from "./Input/Input.tsx";
export { IntegerInput } from "./IntegerInput/IntegerInput.tsx";
export { LanguageSelectInput } from "./LanguageSelectInput/LanguageSelectInput.tsx";
export { NumericInput } from "./NumericInput/NumericInput.tsx";
export { PassphraseModalField } from "./PassphraseModalField/PassphraseModalField.tsx";
export { PasswordInput } from "./PasswordInput/PasswordInput.tsx";
export { type FileBrowserFilter, FileBrowserFilters } from "./PathBrowseInput/FileBrowserFilters.ts";
export { PathBrowseInput } from "./PathBrowseInput/PathBrowseInput.tsx";
export { PathInput } from "./PathInput/PathInput.tsx";
export { Select, type SelectProps } from "./Select/Select.tsx";
export { SettingsInput } from "./SettingsInput/SettingsInput.tsx";
export { SettingsTextInput } from "./SettingsTextInput/SettingsTextInput.tsx";
export { TavInput, type TavInputProps } from "./TavInput/TavInput.tsx";
export type { AmountReport, TypedAmount } from "./TavInput/useTavInput.ts";
