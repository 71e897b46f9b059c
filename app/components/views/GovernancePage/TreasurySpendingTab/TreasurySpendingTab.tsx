/*
 * Lists one policy card for each treasury key of the chain and one for each known treasury spend.
 * Both kinds share the same card and differ in the callback, the loading flag and the content
 * above the options. The data and the callbacks come from a single hook, and the card calls back
 * with the key or hash it was given.
 */
import { ExternalLink } from "#app/components/shared/index.ts";
import { CODE_SITE } from "#app/constants/endpoints.ts";
import { TextHighlighted } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import { PageHeader } from "../PageHeader/PageHeader.tsx";
import { PolicyCard } from "./PolicyCard.tsx";
import styles from "./TreasurySpendingTab.module.css";
import { useTreasurySpending } from "./useTreasurySpending.ts";

/**
 * The option preselected for a subject without a policy of its own.
 */
const ABSTAIN = "abstain";

/** The line in the full node's source that declares the treasury's keys. */
const PARAMETERS_MAINNET = `${CODE_SITE}/tavrel/vava/parameters/mainnet#treasury-keys`;
/**
 * The counterpart for the test network; the link in the header is given both addresses.
 */
const PARAMETERS_TESTNET = `${CODE_SITE}/tavrel/vava/parameters/testnet#treasury-keys`;

/**
 * The link is passed as a value of the translated text, so translations can place it anywhere in
 * the sentence.
 */
const TreasurySpendingHeader = () => (
  <PageHeader
    title={<T id="treasurySpending.title" m="Treasury Spending" />}
    description={
      <T
        id="treasurySpending.description"
        m="Spending treasury funds now requires stakeholders to vote on the expenditure. You can participate and set a voting policy for treasury spending by a particular Civara Key or Tspend transaction. The keys can be verified in the {link}."
        values={{
          link: (
            <ExternalLink key="source" href={PARAMETERS_MAINNET} hrefTestNet={PARAMETERS_TESTNET}>
              vava source code
            </ExternalLink>
          ),
        }}
      />
    }
  />
);

/** The wallet's policies for treasury spending. */
export const TreasurySpendingTab = () => {
  // While the key policies aren't there, no option is preselected. Once they are, a key missing
  // from them gets abstain: with keys A and B and a stored "yes" for A, the cards start with yes
  // and abstain. The loading flags are shared by a group, so a pending request for one key
  // disables the options of all key cards, but not those of the spends.
  const { CvKeys, treasuryPolicies, tspendPolicies, txURLBuilder, ...policies } = useTreasurySpending();
  return (
    <>
      <TreasurySpendingHeader />
      <h3 className={styles.groupTitle}>
        <T id="pkeys.title" m="Civara Keys" />
      </h3>
      {CvKeys.map((key) => (
        <PolicyCard
          key={key}
          votingFor={key}
          initSelectedValue={
            treasuryPolicies && (treasuryPolicies.find((policy) => policy.key === key)?.policy ?? ABSTAIN)
          }
          vote={policies.setTreasuryPolicy}
          isLoading={policies.setTreasuryPolicyRequestAttempt}
        >
          <T id="treasurySpending.cvKey" m="Cv key:" />
          <TextHighlighted truncate={false}>{key}</TextHighlighted>
        </PolicyCard>
      ))}
      {Boolean(tspendPolicies?.length) && (
        <h3 className={styles.groupTitle}>
          <T id="tspend.title" m="Tspends" />
        </h3>
      )}
      {tspendPolicies?.map(({ hash, policy }) => (
        <PolicyCard
          key={hash}
          votingFor={hash}
          initSelectedValue={policy || ABSTAIN}
          vote={policies.setTspendPolicy}
          isLoading={policies.setTSpendPolicyRequestAttempt}
        >
          <T id="treasurySpending.txhash" m="Tx hash:" />
          <ExternalLink href={txURLBuilder(hash)}>
            <TextHighlighted truncate={false}>{hash}</TextHighlighted>
          </ExternalLink>
        </PolicyCard>
      ))}
    </>
  );
};
