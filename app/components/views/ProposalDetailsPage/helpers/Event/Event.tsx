/*
 * Shows a label such as "vote ends" with a relative time, and the full date in a tooltip. The
 * relative time needs the moment itself, so the seconds are multiplied by 1000 for Date, while the
 * tooltip's date goes through tsDate to follow the time zone of the settings.
 */
import type { ReactNode } from "react";
import { FormattedRelative } from "#app/components/shared/index.ts";
import { Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./Event.module.css";

export const VOTE_ENDS_EVENT = "VOTE_ENDS";
export const VOTE_ENDED_EVENT = "VOTE_ENDED";
export const PROPOSAL_UPDATED_EVENT = "PROPOSAL_UPDATED";

/**
 * Being a Record over EventType, it fails to compile when an event is added without a label.
 */
const labels: Record<EventType, ReactNode> = {
  [VOTE_ENDS_EVENT]: <T id="proposal.event.voteends" m="vote ends" />,
  [VOTE_ENDED_EVENT]: <T id="proposal.event.voteended" m="vote ended" />,
  [PROPOSAL_UPDATED_EVENT]: <T id="proposal.event.updated" m="updated" />,
};

type EventType = typeof VOTE_ENDS_EVENT | typeof VOTE_ENDED_EVENT | typeof PROPOSAL_UPDATED_EVENT;

type Props = {
  eventType: EventType;
  /** Unix seconds. */
  timestamp: number;
  /** Returns the date in the time zone of the settings. */
  tsDate: (timestamp: number) => Date;
  className?: string;
};

/** A past or future event, with its relative time. */
export const Event = ({ eventType, timestamp, tsDate, className }: Props) => (
  <Tooltip
    className={className}
    contentClassName={styles.tooltip}
    content={
      <T
        id="proposal.event.fullTime"
        m="{timestamp, date, medium} {timestamp, time, short}"
        values={{ timestamp: tsDate(timestamp) }}
      />
    }
  >
    {labels[eventType]} <FormattedRelative value={new Date(timestamp * 1000)} />
  </Tooltip>
);
