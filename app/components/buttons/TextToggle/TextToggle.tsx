import { useState } from "react";
import { type Side, Toggle, type ToggleProps } from "./Toggle.tsx";

type Props = Omit<ToggleProps, "onClick"> & { toggleAction: (side: Side) => void };

/** A `Toggle` with its own state. `activeButton` is only the initial value. */
export const TextToggle = ({ activeButton, toggleAction, ...props }: Props) => {
  const [active, setActive] = useState(activeButton);
  const choose = (side: Side) => {
    setActive(side);
    toggleAction(side);
  };
  return <Toggle activeButton={active} onClick={choose} {...props} />;
};
