/*
 * Holds whether the copy confirmation is open, and dispatches the copying of the seed only when
 * the user confirms it.
 */
import { useState } from "react";
import { copySeedToClipboard } from "#app/actions/application/housekeeping.ts";
import { useDispatch } from "#app/store/react.ts";
import { CopySeedPage, type CopySeedProps } from "./Form/Form.tsx";

/** Shows the new seed, which the user has to write down. */
export const CopySeed = (props: CopySeedProps) => {
  const dispatch = useDispatch();
  const [showCopySeedConfirm, setShowCopySeedConfirm] = useState(false);
  return (
    <CopySeedPage
      {...props}
      showCopySeedConfirm={showCopySeedConfirm}
      toggleCopySeedConfirm={() => setShowCopySeedConfirm(!showCopySeedConfirm)}
      onSubmitCopySeedConfirm={() => {
        // Closes the dialog before the copying starts; its result is not awaited here.
        setShowCopySeedConfirm(false);
        dispatch(copySeedToClipboard(props.mnemonic));
      }}
    />
  );
};
