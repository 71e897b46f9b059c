import { ConfirmModal, type ConfirmModalProps } from "#app/components/modals/index.ts";
import { T } from "#app/i18n/T.tsx";

export const ConfirmRestartModal = (props: ConfirmModalProps) => (
  <ConfirmModal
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
