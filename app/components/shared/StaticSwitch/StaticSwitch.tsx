import type { ReactNode } from "react";
import { Route, Routes } from "react-router";

/** Shows the one of its routes that stands for the place where the page is; elsewhere it is empty. */
export const StaticSwitch = ({ className, children }: { className?: string; children?: ReactNode }) => (
  <div className={className}>
    <Routes>
      {children}
      <Route path="*" element={null} />
    </Routes>
  </div>
);
