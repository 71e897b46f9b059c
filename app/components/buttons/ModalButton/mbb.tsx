import type { ComponentType } from "react";
import { classNames } from "#app/du-do/index.ts";
import { ModalButton, type ModalButtonProps } from "./ModalButton.tsx";

// without its generic types, which can't be inferred here; the types of `props` below check the callers
const Pair = ModalButton as ComponentType<object>;

/** Creates a component from a button and its dialog. Callers may replace the dialog. */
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
