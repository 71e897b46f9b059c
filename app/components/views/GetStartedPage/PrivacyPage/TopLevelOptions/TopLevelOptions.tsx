/*
 * Draws the first choice of the privacy setup as cards for standard connections, no outbound
 * connections and a custom selection. It keeps no state and stores no setting: a click on a card
 * runs the callback that the parent passed for it. What happens next, such as saving the choice or
 * showing the detailed options, is therefore up to the parent.
 */
import { T } from "#app/i18n/T.tsx";
import { SubTitle, Title } from "../../helpers/index.ts";
import { PrivacyOption } from "../PrivacyOption/PrivacyOption.tsx";
import { PrivacyOptions } from "../PrivacyOptions/PrivacyOptions.tsx";
import styles from "./TopLevelOptions.module.css";

/**
 * Each callback belongs to one card and takes no arguments, so the parent has to know from the
 * callback alone which choice was made.
 */
type Props = { setupStandardPrivacy: () => void; setupDisabledPrivacy: () => void; toggleCustomPrivacy: () => void };

/**
 * The looks that all cards share. It is spread before a card's own props, so a prop of the same
 * name written on a card would win.
 */
const card = { className: styles.option, iconClassName: styles.icon };

/**
 * The cards appear in the order of the JSX, with the recommended one first.
 */
export const TopLevelOptions = ({ setupStandardPrivacy, setupDisabledPrivacy, toggleCustomPrivacy }: Props) => (
  <>
    <Title>
      <T id="privacy.title" m="Privacy Options" />
    </Title>
    <SubTitle className={styles.subTitle}>
      <T
        id="privacy.titleSub"
        m="Select how Quelmont should connect to external services. You can change this in the application settings later."
      />
    </SubTitle>
    <PrivacyOptions className={styles.wide}>
      <PrivacyOption
        {...card}
        icon="standard"
        title={<T id="privacy.options.standard.title" m="Standard" />}
        description={
          <T
            id="privacy.options.standard.description"
            m="Enables connections to most services for a better user experience and full access to features (such as version update, VSP listing, Civara, etc). Recommended for most users."
          />
        }
        onClick={setupStandardPrivacy}
      />
      <PrivacyOption
        {...card}
        icon="disabled"
        title={<T id="privacy.options.disabled.title" m="No Outbound Connections" />}
        description={
          <T
            id="privacy.options.disabled.description"
            m="Disables all connections to third party (non-vava/non-tavwallet) services. This may prevent you from using certain features of the app. Recommended for advanced users."
          />
        }
        onClick={setupDisabledPrivacy}
      />
      <PrivacyOption
        {...card}
        icon="custom"
        title={<T id="privacy.options.custom.title" m="Customize Allowed Connections" />}
        description={
          <T
            id="privacy.options.custom.description"
            m="Allows you to choose exactly which third party services can be accessed by the app."
          />
        }
        onClick={toggleCustomPrivacy}
      />
    </PrivacyOptions>
  </>
);
