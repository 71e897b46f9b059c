import { ConfigMixer } from "./ConfigMixer/ConfigMixer.tsx";
import { PrivacyContent } from "./PrivacyContent/PrivacyContent.tsx";
import { usePrivacy } from "./usePrivacy.ts";

/** The mixer. Until it has its two accounts, they are set up here. */
export const Privacy = () => {
  const privacy = usePrivacy();
  return privacy.mixedAccount || privacy.changeAccount ? <PrivacyContent {...privacy} /> : <ConfigMixer {...privacy} />;
};
