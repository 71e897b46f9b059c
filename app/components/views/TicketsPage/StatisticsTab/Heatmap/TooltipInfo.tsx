import { T } from "#app/i18n/T.tsx";
import type { TicketHeatmapDay } from "#app/reducers/statistics.ts";

/** What happened to the wallet's tickets on a day. */
export const TooltipInfo = ({ vote = 0, live = 0, maturing = 0, revoke = 0, date: dayDate }: TicketHeatmapDay) => (
  <>
    <div>
      <T
        id="heatmap.tooltip.vote"
        m="{vote, plural, =0 {No tickets voted} one {One ticket voted} other {# tickets voted} }"
        values={{ vote }}
      />
    </div>
    <div>
      <T
        id="heatmap.tooltip.live"
        m="{live, plural, =0 {No tickets live} one {One ticket live} other {# tickets live} }"
        values={{ live }}
      />
    </div>
    <div>
      <T
        id="heatmap.tooltip.maturing"
        m="{maturing, plural, =0 {No tickets maturing} one {One ticket maturing} other {# tickets maturing} }"
        values={{ maturing }}
      />
    </div>
    <div>
      <T
        id="heatmap.tooltip.revoked"
        m="{revoke, plural, =0 {No tickets revoked} one {One ticket revoked} other {# tickets revoked} }"
        values={{ revoke }}
      />
    </div>
    <div>
      <T id="heatmap.tooltip.date" m="{dayDate, date, medium}" values={{ dayDate }} />
    </div>
  </>
);
