/*
 * Draws one checkbox per external service and turns each click into a new allow list. The services
 * sit in a constant table built when the module loads, with the host name a request goes to worked
 * into the description. The component keeps no state: it reads the allowed kinds from
 * tempSettings, and a click sends a changed list to onChangeTempSettings. The box shows the new
 * mark once the parent passes the changed settings back.
 */
import type { ReactNode } from "react";
import { CODE_SITE, MAIN_SITE, PROPOSAL_SITE_MAINNET, serviceEndpoints } from "#app/constants/endpoints.ts";
import {
  EXTERNALREQUEST_CIVARA,
  EXTERNALREQUEST_DAZORUV,
  EXTERNALREQUEST_NETWORK_STATUS,
  EXTERNALREQUEST_STAKEPOOL_LISTING,
  EXTERNALREQUEST_UPDATE_CHECK,
} from "#app/constants/quelmont.ts";
import { Checkbox, classNames } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import { Box, type EditedSettings } from "../../helpers/index.ts";
import styles from "./PrivacySettings.module.css";

/**
 * Read once at import, because the table below needs the address while it is being built.
 */
const { EXPLORER_PAGES_MAINNET } = serviceEndpoints();

/**
 * Gives the {host} value for a description: the host with its port, if one is written, but without
 * scheme or path. new URL throws on an address without a scheme, and as the table is built at
 * import, a bad constant would already fail there.
 */
const hostOf = (address: string) => ({ host: new URL(address).host });

/** The external services that can be allowed here; others are allowed where they are needed. */
const kinds: readonly { kind: string; id: string; label: ReactNode; description: ReactNode }[] = [
  {
    kind: EXTERNALREQUEST_NETWORK_STATUS,
    id: "networking",
    label: <T id="settings.privacy.networkStatus.label" m="Network Information" />,
    description: (
      <T
        id="settings.privacy.networkStatus.description"
        m="General network information (block height, etc) from {host}"
        values={hostOf(MAIN_SITE)}
      />
    ),
  },
  {
    kind: EXTERNALREQUEST_DAZORUV,
    id: "dazoruv",
    label: <T id="settings.privacy.dazoruv.label" m="Tavrel Block Explorer" />,
    description: (
      <T
        id="settings.privacy.dazoruv.description"
        m="Access chain information from {host}"
        values={hostOf(EXPLORER_PAGES_MAINNET)}
      />
    ),
  },
  {
    kind: EXTERNALREQUEST_STAKEPOOL_LISTING,
    id: "stakepool",
    label: <T id="settings.privacy.stakepoolListing.label" m="VSP Listing" />,
    description: (
      <T
        id="settings.privacy.stakepoolListing.description"
        m="List of currently available VSPs from {host}"
        values={hostOf(MAIN_SITE)}
      />
    ),
  },
  {
    kind: EXTERNALREQUEST_CIVARA,
    id: "civara",
    label: <T id="settings.privacy.civara.label" m="Civara" />,
    description: (
      <T
        id="settings.privacy.civara.description"
        m="List and vote on proposals on {host}"
        values={hostOf(PROPOSAL_SITE_MAINNET)}
      />
    ),
  },
  {
    kind: EXTERNALREQUEST_UPDATE_CHECK,
    id: "update",
    label: <T id="settings.privacy.updateCheck.label" m="Update Check" />,
    description: (
      <T
        id="settings.privacy.updateCheck.description"
        m="Get latest released version from {host}"
        values={hostOf(CODE_SITE)}
      />
    ),
  },
];

/**
 * tempSettings and its setter come from the caller, so the same box works wherever edited settings
 * are held.
 */
type Props = EditedSettings & { boxClassName?: string };

export const PrivacySettings = ({ tempSettings, onChangeTempSettings, boxClassName }: Props) => {
  const { allowedExternalRequests: allowed } = tempSettings;
  // Adds the kind at the end or filters it out, in a new array so that the current settings stay
  // unchanged. From [A, B], toggling A gives [B], and toggling it again gives [B, A]. Kinds
  // without a checkbox here pass through untouched.
  const toggle = (kind: string) =>
    onChangeTempSettings({
      allowedExternalRequests: allowed.includes(kind) ? allowed.filter((other) => other !== kind) : [...allowed, kind],
    });
  // kind is taken out of the spread since it is the React key and the value to toggle, not a
  // Checkbox prop.
  return (
    <Box className={classNames(styles.box, boxClassName)}>
      {kinds.map(({ kind, ...texts }) => (
        <Checkbox
          key={kind}
          {...texts}
          className={styles.privacyCheckbox}
          checked={allowed.includes(kind)}
          onChange={() => toggle(kind)}
        />
      ))}
    </Box>
  );
};
