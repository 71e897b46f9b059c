import type { ReactNode } from "react";
import { type Location, Route, Routes } from "react-router";

type Props = {
  /** Used instead of the page's location. */
  location?: Location;
  className?: string;
  children?: ReactNode;
};

/** Renders the route that matches the current location, or nothing. */
export const StaticSwitch = ({ location, className, children }: Props) => (
  <div className={className}>
    <Routes location={location}>
      {children}
      <Route path="*" element={null} />
    </Routes>
  </div>
);
