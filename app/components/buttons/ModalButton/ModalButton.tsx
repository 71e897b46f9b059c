import { type ComponentType, type ReactNode, useState } from "react";
import { logError } from "#app/actions/core/errorLog.ts";
import { DefaultButton } from "./triggers.tsx";

/** Properties that a dialog button does not pass on. */
type PairProps = {
  buttonLabel?: ReactNode;
  /** Whether the dialog is open initially; later changes are ignored. */
  showModal?: boolean;
  /** The button looks enabled, but does nothing. */
  isDisabled?: boolean;
  /** Called first on every click. */
  onClick?: () => unknown;
  /** Whether the dialog may open, before `onValidate` is asked. The default is yes. */
  isValid?: unknown;
  onValidate?: () => unknown;
  onShow?: () => void;
};

/** The properties that the button passes to its dialog. */
type FromPair = "show" | "onCancelModal" | "onSubmit";

type SubmitOf<Modal> = Modal extends { onSubmit?: infer Submit } ? { onSubmit?: Submit } : object;

type Passed<Props> = Partial<Omit<Props, keyof PairProps | FromPair | "children" | "modalComponent">>;

export type ModalButtonProps<Trigger, Modal> = PairProps &
  Passed<Trigger> &
  Omit<Modal, keyof PairProps | FromPair | "children" | "className"> &
  SubmitOf<Modal> & { className?: string };

const useModalButton = ({ showModal = false, onClick, isValid, onValidate, onShow }: PairProps) => {
  const [isShown, setShown] = useState(showModal);

  const isAllowed = async () => {
    try {
      return await onValidate?.();
    } catch (error) {
      // a validator that throws counts as false
      logError("A dialog was not opened", error);
      return false;
    }
  };
  const open = (permission: unknown) => {
    if (permission !== undefined && !permission) return;
    setShown(true);
    onShow?.();
  };
  return {
    isShown,
    hide: () => setShown(false),
    click: () => {
      onClick?.();
      if (onValidate) void isAllowed().then(open);
      else open(isValid);
    },
  };
};

/** A button and the dialog that it opens. The dialog closes before the caller's handler is called with its result. */
export const ModalButton = <Trigger, Modal>({
  buttonComponent,
  modalComponent,
  ...props
}: ModalButtonProps<Trigger, Modal> & {
  buttonComponent?: ComponentType<Trigger>;
  modalComponent: ComponentType<Modal>;
}) => {
  const { buttonLabel, showModal, isDisabled, onClick, isValid, onValidate, onShow, ...rest } = props as PairProps;
  const { onSubmit, ...passed } = rest as { onSubmit?: (...given: unknown[]) => unknown };
  const { isShown, hide, click } = useModalButton({ showModal, onClick, isValid, onValidate, onShow });
  const Button = (buttonComponent ?? DefaultButton) as ComponentType<object>;
  const Dialog = modalComponent as ComponentType<object>;

  const trigger = { ...passed, onClick: isDisabled ? undefined : click, children: buttonLabel };
  const dialog = {
    ...passed,
    show: isShown,
    onCancelModal: hide,
    onSubmit: (...given: unknown[]) => {
      hide();
      return onSubmit?.(...given);
    },
  };
  return (
    <>
      <Button {...trigger} />
      <Dialog {...dialog} />
    </>
  );
};
