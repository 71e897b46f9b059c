/*
 * Draws two option cards and turns a click on one of them into a boolean: true for SPV, false for
 * the regular daemon. The page takes toggleSpv from useDaemonStartup and hands it down to the
 * cards, which keep no selection of their own. There is no confirm button here, so a single click
 * is the answer, and moving on to the next screen is left to whatever reacts to toggleSpv.
 */
import { PageBody } from "#app/components/layout/index.ts";
import { ExternalLink } from "#app/components/shared/ExternalLink/index.ts";
import { DOCUMENTATION_SITE } from "#app/constants/endpoints.ts";
import { useDaemonStartup } from "#app/hooks/index.ts";
import { T } from "#app/i18n/T.tsx";
import { Content, SubTitle, Title } from "../helpers/index.ts";
import { PrivacyOption } from "../PrivacyPage/PrivacyOption/PrivacyOption.tsx";
import { PrivacyOptions } from "../PrivacyPage/PrivacyOptions/PrivacyOptions.tsx";
import styles from "./SpvChoicePage.module.css";

/**
 * Both cards share one callback and differ only in its argument, so swapping the two values would
 * choose the opposite mode without a type error. The arrow functions fix that argument: nothing
 * the card itself passes to onClick reaches toggleSpv.
 */
const TopLevelOptions = ({ toggleSpv }: { toggleSpv: (spvMode: boolean) => void }) => (
  <PrivacyOptions>
    <PrivacyOption
      icon="spvOn"
      title={<T id="spv.options.enable.title" m="Enable SPV" />}
      description={
        <T
          id="spv.options.enable.description"
          m="SPV will allow your wallets to be restored and used much more quickly.  This speed comes at cost, with blocks not being fully verified.  It's 'less secure' but very unlikely that there will be any problems."
        />
      }
      onClick={() => toggleSpv(true)}
    />
    <PrivacyOption
      icon="spvOff"
      title={<T id="spv.options.disable.title" m="Disable SPV" />}
      description={
        <T
          id="spv.options.disable.description"
          m="This will use the regular Tavrel daemon and fully verify blocks.  This will take longer but is fully secure.  Any block or mined transaction can be fully trusted."
        />
      }
      onClick={() => toggleSpv(false)}
    />
  </PrivacyOptions>
);

/** The first run's question about the mode: SPV or a full node? */
export const SpvChoicePage = () => {
  // The list names the state values the page reads; toggleSpv comes from the same call without
  // being listed.
  const { toggleSpv, isTestNet } = useDaemonStartup(["isTestNet"]);
  return (
    <PageBody getStarted isTestNet={isTestNet}>
      <Content>
        <Title>
          <T id="spv.title" m="Simple Payment Verification (SPV)" />
        </Title>
        <SubTitle className={styles.subTitle}>
          <T
            id="spv.titleSub"
            m="Select how Quelmont should connect to the Tavrel network. You can change this in the application settings later. For more in-depth information about SPV and how it works, you can go {link}"
            values={{
              link: (
                <ExternalLink href={`${DOCUMENTATION_SITE}/wallets/spv/`}>
                  <T id="spv.titleSub.here" m="here" />
                </ExternalLink>
              ),
            }}
          />
        </SubTitle>
        <TopLevelOptions toggleSpv={toggleSpv} />
      </Content>
    </PageBody>
  );
};
