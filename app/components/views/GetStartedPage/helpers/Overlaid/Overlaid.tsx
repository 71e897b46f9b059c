import type { ReactNode } from "react";

/** Keeps a screen as it is while something else stands in its place: what was typed there, and what runs. */
export const Overlaid = ({ overlay, children }: { overlay?: ReactNode; children: ReactNode }) => (
  <>
    {overlay}
    <div hidden={Boolean(overlay)}>{children}</div>
  </>
);
