/*
 * Switches between signing and verifying a message, with the validation of an address below either
 * of them. Only the chosen form is mounted, so a switch discards what the other one held in its
 * own state, while the address below stays.
 */
import { useState } from "react";
import { Toggle } from "#app/components/buttons/TextToggle/Toggle.tsx";
import { T } from "#app/i18n/T.tsx";
import styles from "./SecurityTab.module.css";
import { SignMessage } from "./SignMessage/SignMessage.tsx";
import { ValidateAddress } from "./ValidateAddress/ValidateAddress.tsx";
import { VerifyMessage } from "./VerifyMessage/VerifyMessage.tsx";

/** Tools for messages and addresses. */
export const SecurityTab = () => {
  // The sides of the toggle: "left" signs, and is shown first, "right" verifies.
  const [sideActive, setSideActive] = useState<"left" | "right">("left");
  return (
    <div className={styles.securityPageTab}>
      <Toggle
        className={styles.securityPage}
        leftText={<T id="security.signTitle" m="Sign Message" />}
        rightText={<T id="security.verifyTitle" m="Verify Message" />}
        activeButton={sideActive}
        onClick={setSideActive}
      />
      {sideActive === "left" ? <SignMessage /> : <VerifyMessage />}
      <ValidateAddress />
    </div>
  );
};
