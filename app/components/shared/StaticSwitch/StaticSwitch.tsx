import type { ReactNode } from "react";
import { type Location, Route, Routes } from "react-router";

type Props = {
  /** Takes the place of the page's own. */
  location?: Location;
  className?: string;
  children?: ReactNode;
};

/** Shows the one of its routes that stands for the place where the page is; elsewhere it is empty. */
export const StaticSwitch = ({ location, className, children }: Props) => (
  <div className={className}>
    <Routes location={location}>
      {children}
      <Route path="*" element={null} />
    </Routes>
  </div>
);
