import { useRef, useState } from "react";
import { getVSPInfo } from "#app/actions/VSPActions.ts";
import type { SelectedVSP } from "#app/constants/config.ts";
import { useFetch } from "#app/hooks/useFetch.ts";
import type { AvailableVSP } from "#app/reducers/vsp.ts";
import { getAvailableVSPs } from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

/** A VSP in the select: listed, or typed, which has only a host. */
export type OfferedVSP = Pick<AvailableVSP, "host" | "label"> & Partial<AvailableVSP>;

export const typedVSP = (host: string): OfferedVSP => ({ host, label: host, value: host });

/** The chosen VSP and its information. `options` and `value` are only read when the component mounts. */
export const useVSPSelect = (
  options: readonly AvailableVSP[] | undefined,
  value: SelectedVSP | null | undefined,
  setVspFee?: (feePercentage?: number) => void,
) => {
  const dispatch = useDispatch();
  const availableVSPs = useSelector(getAvailableVSPs);
  const [selectedOption, setSelectedOption] = useState(value?.host ? typedVSP(value.host) : undefined);
  const [vspInfo, setVspInfo] = useState(value?.host && value.pubkey ? value : undefined);
  const newest = useRef<OfferedVSP>(undefined);

  const [state, send] = useFetch<{ value: OfferedVSP }>({
    initial: (send) => {
      if (value?.host && !value.pubkey) send({ type: "FETCH", value: typedVSP(value.host) });
      if (!options) send({ type: "REJECT", error: "Options not defined." });
    },
    load: async ({ value: vsp }) => {
      if (!vsp) return;
      newest.current = vsp;
      setSelectedOption(vsp);
      // until the new VSP has answered, none is chosen: the previous one is hidden
      setVspInfo(undefined);
      const info = await dispatch(getVSPInfo(vsp.host));
      if (info.error) throw `${vsp.host} says: ${info.error}`;
      if (newest.current !== vsp) return;
      setVspInfo({ host: vsp.host, pubkey: info.pubkey });
      // an unknown fee is reported too: the last one belongs to the previous VSP
      setVspFee?.(info.feepercentage ?? vsp.vspData?.feepercentage);
    },
  });

  return { send, state, selectedOption, vspInfo, availableVSPs };
};
