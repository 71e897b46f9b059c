/*
 * Hands the text to the caller exactly as typed, without checking for hexadecimal digits.
 */
import { useIntl } from "react-intl";
import { Input, type InputProps } from "../Input/Input.tsx";

type Props = Omit<InputProps, "value" | "onChange"> & { seed?: string; onChange: (typed: string) => void };

/** A field for a seed in hexadecimal. */
export const SeedHexEntry = ({ seed, onChange, ...props }: Props) => {
  const { formatMessage } = useIntl();
  // A caller can replace the name and placeholder, which precede the props, but not the value and
  // handler, which follow them.
  return (
    <Input
      name="hexInput"
      placeholder={formatMessage({
        id: "createWallet.enterHexSeed.placeholder",
        defaultMessage: "Enter the hex representation of your seed...",
      })}
      {...props}
      value={seed}
      onChange={({ target }) => onChange(target.value)}
    />
  );
};
