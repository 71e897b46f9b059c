import type { ComponentType } from "react";
import { classNames } from "#app/du-do/index.ts";
import { ModalButton, type ModalButtonProps } from "./ModalButton.tsx";

// its own types speak of one trigger and one dialog; those of the named pair are checked below
const Pair = ModalButton as ComponentType<object>;

/** Names a pair of a trigger and its dialog. Its users may put another dialog in the place of the named one. */
export const mbb =
  <Named, Trigger>(
    className: string | undefined,
    named: ComponentType<Named>,
    buttonComponent: ComponentType<Trigger>,
  ) =>
  <Modal = Named>(props: ModalButtonProps<Trigger, Modal> & { modalComponent?: ComponentType<Modal> }) => {
    const pair = {
      ...props,
      buttonComponent,
      modalComponent: props.modalComponent ?? named,
      className: classNames(className, props.className),
    };
    return <Pair {...pair} />;
  };
