import { ConfigMixer } from "./ConfigMixer/ConfigMixer.tsx";
import { usePrivacy } from "./hooks/usePrivacy.ts";
import { PrivacyContent } from "./PrivacyContent/PrivacyContent.tsx";

/** The mixer. If it has no accounts yet, they are created here. */
export const Privacy = () => {
  const privacy = usePrivacy();
  return privacy.mixedAccount || privacy.changeAccount ? <PrivacyContent {...privacy} /> : <ConfigMixer {...privacy} />;
};
