import { CantCloseModals, type ConfirmModalProps } from "#app/components/modals/index.ts";
import { T } from "#app/i18n/T.tsx";

/** The restart closes the wallet, so it asks for the same reasons as closing does. */
export const ConfirmRestartModal = (props: ConfirmModalProps) => (
  <CantCloseModals
    modalTitle={<T id="settings.resetNetworkTitle" m="Reset required" />}
    modalContent={
      <T
        id="settings.resetNetworkContent"
        m="The setting you have chosen to change requires Quelmont to be restarted.  Please confirm this action before proceeding."
      />
    }
    confirmLabel={<T id="settings.save" m="Save" />}
    {...props}
  />
);
