/*
 * Holds the local state of the init page and starts initDex once the input is complete.
 */
import { useState } from "react";
import { initDex } from "#app/actions/DexActions.ts";
import { initDexAttempt } from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

export const useInitPage = () => {
  const dispatch = useDispatch();
  const [hasDexSeed, setHasDexSeed] = useState(false);
  const [dexSeed, setDexSeed] = useState("");
  const [isSeedMissing, setSeedMissing] = useState(false);
  return {
    initDexAttempt: useSelector(initDexAttempt),
    hasDexSeed,
    dexSeed,
    isSeedMissing,
    // Clears the error too, so that a reopened seed field starts without a message.
    toggleHasDexSeed: () => {
      setHasDexSeed(!hasDexSeed);
      setSeedMissing(false);
    },
    onChangeSeed: (typed: string) => {
      setDexSeed(typed);
      setSeedMissing(false);
    },
    // A ticked box with an empty seed only raises the error. With the box unticked, undefined is
    // sent even if a seed was typed before.
    onSetPassphrase: (passphrase: string) => {
      if (hasDexSeed && !dexSeed) setSeedMissing(true);
      else void dispatch(initDex(passphrase, hasDexSeed ? dexSeed : undefined));
    },
  };
};
