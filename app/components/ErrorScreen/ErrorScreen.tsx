import { Link } from "react-router";
import { T } from "#app/i18n/T.tsx";

/** In the place of a screen that cannot be shown. */
export const ErrorScreen = () => (
  <p>
    <T id="errors.general" m="Something went wrong, please go back " />
    <Link to="/">
      <T id="errors.goHome" m="Back to Home" />
    </Link>
  </p>
);
