/*
 * Lets the user add a watchtower and lists the known ones, each with a button to remove it.
 * Watchtowers is the only component here that uses the hook; it hands the commands down as props,
 * so the form and the entries know nothing of the store. The list is redrawn from the store after
 * a change, not edited locally.
 */
import { useState } from "react";
import { useIntl } from "react-intl";
import { CvUiButton } from "#app/components/buttons/index.ts";
import { AddressInput } from "#app/components/inputs/index.ts";
import { CopyableText, Subtitle } from "#app/components/shared/index.ts";
import type { LNTower } from "#app/constants/lightning.ts";
import { classNames, Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import { Actions, Panel } from "../../Frame/Frame.tsx";
import { useWatchtowers } from "./useWatchtowers.ts";
import styles from "./Watchtowers.module.css";

/** Services that guard the channels while this node is offline. */
export const Watchtowers = () => {
  // With no towers the heading disappears along with the list. The hexadecimal key serves both as
  // the React key and as the argument that tells which tower to remove.
  const { towersList, addWatchtower, removeWatchtower } = useWatchtowers();
  return (
    <>
      <AddWatchtower addWatchtower={addWatchtower} />
      {towersList.length > 0 && (
        <>
          <Subtitle title={<T id="ln.watchtowersTab.listWatchtowers" m="Watchtowers connected" />} />
          {towersList.map((tower) => (
            <Tower key={tower.pubkeyHex} tower={tower} onRemove={() => removeWatchtower(tower.pubkeyHex)} />
          ))}
        </>
      )}
    </>
  );
};

/**
 * The prop's type is picked from the hook's result, so the form follows a changed signature of the
 * command.
 */
const AddWatchtower = ({ addWatchtower }: Pick<ReturnType<typeof useWatchtowers>, "addWatchtower">) => {
  // Both fields are local state until the click, which passes them on as typed. They are not
  // cleared afterwards, so the text remains available for another attempt.
  const [pubkey, setPubkey] = useState("");
  const [addr, setAddr] = useState("");
  return (
    <Panel>
      <AddressInput
        newBiggerFontStyle
        className={styles.field}
        label={<T id="ln.watchtowersTab.Pubkey" m="Tower ID:" />}
        value={pubkey}
        onChange={({ target }) => setPubkey(target.value)}
      />
      <AddressInput
        newBiggerFontStyle
        className={styles.field}
        label={<T id="ln.watchtowersTab.address" m="Address:" />}
        value={addr}
        onChange={({ target }) => setAddr(target.value)}
      />
      <Actions>
        <CvUiButton onClick={() => addWatchtower(pubkey, addr)}>
          <T id="ln.watchtowersTab.addBtn" m="Add" />
        </CvUiButton>
      </Actions>
    </Panel>
  );
};

/**
 * The colour class follows activeSessionCandidate. The button contains only a "×", so it needs the
 * aria-label to have a meaningful name for screen readers; the tooltip repeats the same text for
 * the eye. The addresses serve as React keys and should therefore differ within one tower.
 */
const Tower = ({ tower, onRemove }: { tower: LNTower; onRemove: () => void }) => (
  <Panel className={classNames(styles.tower, tower.activeSessionCandidate ? styles.statusTrue : styles.statusFalse)}>
    <Tooltip className={styles.removeTowerBtn} content={<T id="ln.watchtowersTab.removeTowerBtn" m="Remove tower" />}>
      <button
        type="button"
        className={styles.removeIcon}
        aria-label={useIntl().formatMessage({ id: "ln.watchtowersTab.removeTowerBtn", defaultMessage: "Remove tower" })}
        onClick={onRemove}
      >
        ×
      </button>
    </Tooltip>
    <div>
      <T id="ln.watchtowersTab.sessions" m="Sessions: {sessions}" values={{ sessions: tower.numSessions }} />
    </div>
    <CopyableText>{tower.pubkeyHex}</CopyableText>
    {tower.addressesList.map((address) => (
      <div key={address}>{address}</div>
    ))}
  </Panel>
);
