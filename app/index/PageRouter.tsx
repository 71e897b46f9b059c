import type { ReactNode } from "react";
import { type NavigationType, Router } from "react-router";
import type { PageHistory } from "#app/store/index.ts";
import { useSelector } from "#app/store/react.ts";

/** Shows the place that the store knows: links and commands move the same history. */
export const PageRouter = ({ history, children }: { history: PageHistory; children: ReactNode }) => {
  const { location, action } = useSelector(({ router }) => router);
  return (
    <Router navigator={history} location={location} navigationType={action as NavigationType}>
      {children}
    </Router>
  );
};
