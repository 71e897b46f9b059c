/*
 * Draws a message with a reload button, and a cancel button on request, in place of content. The
 * parent owns the loading: the first button only calls its `reload`, while the second dispatches
 * `goBackHistory` to the store. No state is kept here, so the message stays until the parent stops
 * rendering it.
 */
import type { ReactNode } from "react";
import { goBackHistory } from "#app/actions/application/navigation.ts";
import { InvisibleButton } from "#app/components/buttons/InvisibleButton/InvisibleButton.tsx";
import { KeyBlueButton } from "#app/components/buttons/KeyBlueButton/KeyBlueButton.tsx";
import { T } from "#app/i18n/T.tsx";
import { useDispatch } from "#app/store/react.ts";
import styles from "./LoadingError.module.css";

type Props = {
  /**
   * Left out, it becomes a fixed English sentence, which has no translation id of its own.
   */
  errorMessage?: ReactNode;
  /**
   * Gets its own span only if it is truthy.
   */
  errorMessageDescription?: ReactNode;
  /**
   * Called without arguments: the click event isn't passed on.
   */
  reload: () => void;
  /** Also shows a back button. */
  cancelButton?: boolean;
};

/** Shown instead of content that could not be loaded. */
export const LoadingError = ({
  errorMessage = "Something went wrong, please reload",
  errorMessageDescription,
  reload,
  cancelButton,
}: Props) => {
  const dispatch = useDispatch();
  return (
    <div className={styles.loadingError}>
      <T
        id="loadingError.errorMessage"
        m="{errorMessage} {errorMessageDescription}"
        values={{
          errorMessage,
          errorMessageDescription: errorMessageDescription && (
            <span className={styles.messageDescription}>
              <T
                id="loadingError.errorMessageDescription"
                m="{errorMessageDescription}"
                values={{ errorMessageDescription }}
              />
            </span>
          ),
        }}
      />
      <div className={styles.buttons}>
        <KeyBlueButton className={styles.reloadButton} onClick={() => reload()}>
          <T id="loadingError.reloadBtn" m="Reload" />
        </KeyBlueButton>
        {cancelButton && (
          <InvisibleButton className={styles.cancelButton} onClick={() => dispatch(goBackHistory())}>
            <T id="loadingError.cancelBtn" m="Cancel" />
          </InvisibleButton>
        )}
      </div>
    </div>
  );
};
