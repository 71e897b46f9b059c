import { Link } from "react-router";
import { T } from "#app/i18n/T.tsx";

/** Shown instead of a screen that has thrown an error. */
export const ErrorScreen = () => (
  <p>
    <T id="errors.general" m="Something went wrong, please go back " />
    <Link to="/">
      <T id="errors.goHome" m="Back to Home" />
    </Link>
  </p>
);
