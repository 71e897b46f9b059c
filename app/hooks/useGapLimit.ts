import { useEffect, useState } from "react";
import { MAX_GAP_LIMIT } from "#app/constants/config.ts";
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";

/** The value that the user typed, or the wallet's own. */
export type GapLimit = string | number | undefined;

const isAllowed = (gapLimit: GapLimit) => Boolean(gapLimit) && Number(gapLimit) <= MAX_GAP_LIMIT;

/** The dialog for discovering used addresses, with its own gap limit; every screen has its own state. */
export const useGapLimit = (discoverUsage: (gapLimit: NonNullable<GapLimit>) => unknown) => {
  const configured = useSelector(selectors.gapLimit);
  const [gapLimit, setGapLimit] = useState<GapLimit>(configured);
  // undefined before the first check, so that no error is shown yet
  const [isValid, setIsValid] = useState<boolean | null>(null);
  const [isDiscoverModalVisible, setIsDiscoverModalVisible] = useState(false);

  useEffect(() => setIsValid(isAllowed(gapLimit)), [gapLimit]);

  const hideDiscoverModal = () => {
    setIsDiscoverModalVisible(false);
    setGapLimit(configured);
  };

  return {
    gapLimit,
    setGapLimit,
    isValid,
    isDiscoverModalVisible,
    showDiscoverModal: () => setIsDiscoverModalVisible(true),
    hideDiscoverModal,
    onDiscoverUsage: () => {
      if (!isValid || gapLimit === undefined) return;
      discoverUsage(gapLimit);
      hideDiscoverModal();
    },
  };
};
