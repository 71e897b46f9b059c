/*
 * Draws nothing for an empty host list, and otherwise a warning whose wording and layout follow
 * the number of hosts.
 */
import { ExternalLink } from "#app/components/shared/index.ts";
import { Message } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./Blockchain.module.css";

const link = (host: string) => (
  <ExternalLink key={host} href={host}>
    {host}
  </ExternalLink>
);

/** A warning about VSPs that don't vote as the wallet has chosen. */
export const OutdatedVSPs = ({ hosts }: { hosts: readonly string[] }) => {
  // Taking the first element covers the empty list and also gives the single-host case below a
  // value that can't be undefined.
  const [first] = hosts;
  if (first === undefined) return null;
  // One host gives "a VSP" and a plain link; two give "VSPs" and a bulleted list.
  return (
    <Message kind="warning" className={styles.outdatedUsedVspsAlert}>
      <p>
        <T
          id="votingPreferences.outdatedUsedVsps.alert.header"
          m="You have unspent tickets at {vspCount, plural, one {a VSP} other {VSPs}} that has not upgraded to the minimum version. While your confirmed/paid for tickets will be voted, your vote preferences will not be used."
          values={{ vspCount: hosts.length }}
        />
      </p>
      <div>
        <T
          id="votingPreferences.outdatedUsedVsps.alert"
          m="Please contact {host} to ask them to upgrade."
          values={{
            host:
              hosts.length === 1 ? (
                link(first)
              ) : (
                <ul key="hosts">
                  {hosts.map((host) => (
                    <li key={host}>{link(host)}</li>
                  ))}
                </ul>
              ),
          }}
        />
      </div>
    </Message>
  );
};
