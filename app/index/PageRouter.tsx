import type { ReactNode } from "react";
import { type NavigationType, Router } from "react-router";
import type { PageHistory } from "#app/store/index.ts";
import { useSelector } from "#app/store/react.ts";

/** Renders the route in the store: links and commands change the same history. */
export const PageRouter = ({ history, children }: { history: PageHistory; children: ReactNode }) => {
  const { location, action } = useSelector(({ router }) => router);
  return (
    <Router navigator={history} location={location} navigationType={action as NavigationType}>
      {children}
    </Router>
  );
};
