import { useLocation } from "react-router";
import { T } from "#app/i18n/T.tsx";
import { ClosingScreen } from "./ClosingScreen.tsx";

/** Shown while an open wallet closes, alone or because new settings need a restart. */
export const ClosingPage = () => (
  <ClosingScreen
    title={
      useLocation().pathname.endsWith("/restart") ? (
        <T id="closing.restart" m="Restarting with the new settings" />
      ) : (
        <T id="closing.wallet" m="Closing your wallet" />
      )
    }
  />
);
