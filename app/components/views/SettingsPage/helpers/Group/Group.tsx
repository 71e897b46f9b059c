import type { ReactNode } from "react";

export const Group = ({ className, children }: { className?: string; children?: ReactNode }) => (
  <div className={className}>{children}</div>
);
