/*
 * Explains that Civara is disabled and offers a button to enable it. The click also dispatches
 * getTokenAndInitialBatch as background work, so this component neither waits for the proposals
 * nor keeps a loading or error state.
 */
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { getTokenAndInitialBatch } from "#app/actions/GovernanceActions.ts";
import { EnableExternalRequestButton } from "#app/components/buttons/index.ts";
import { EXTERNALREQUEST_CIVARA } from "#app/constants/quelmont.ts";
import { T } from "#app/i18n/T.tsx";
import { useDispatch } from "#app/store/react.ts";
import styles from "./CivaraDisabled.module.css";

/**
 * The button's request type and the dispatched action belong together: the inventory may be
 * requested only once Civara is allowed.
 */
export const CivaraDisabled = () => {
  const dispatch = useDispatch();
  return (
    <div>
      <p className={styles.civaraDisabledMsg}>
        <T
          id="proposals.enableCivara.description"
          m="Civara integration is disabled by privacy settings. It must be enabled to access the proposal system."
        />
      </p>
      <EnableExternalRequestButton
        requestType={EXTERNALREQUEST_CIVARA}
        // the lists show the result
        onClick={() => runInBackground(dispatch(getTokenAndInitialBatch()))}
      >
        <T id="proposals.enableCivara.button" m="Enable Civara Integration" />
      </EnableExternalRequestButton>
    </div>
  );
};
