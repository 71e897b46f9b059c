import type { ReactNode } from "react";

/** Hides a screen while another one is shown, but keeps it mounted, with its typed text and running work. */
export const Overlaid = ({ overlay, children }: { overlay?: ReactNode; children: ReactNode }) => (
  <>
    {overlay}
    <div hidden={Boolean(overlay)}>{children}</div>
  </>
);
