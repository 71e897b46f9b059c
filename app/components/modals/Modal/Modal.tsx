/**
 * The frame of every dialog. A dialog renders its box in it, with a `ModalTitle` that names it, and stays mounted: its
 * parent controls `show`.
 */
import { createContext, type ReactNode, use, useId, useLayoutEffect, useReducer, useRef } from "react";
import { FocusScope } from "react-aria/FocusScope";
import { createPortal } from "react-dom";
import { lazyComponent } from "#app/components/lazyComponent.tsx";
import { classNames } from "#app/du-do/index.ts";
import styles from "./Modal.module.css";
import { useModal, useOpenDialog } from "./useModal.ts";

const Draggable = lazyComponent(async () => (await import("./Draggable.tsx")).Draggable);

const PORTAL = "modal-portal";

const TitleId = createContext<string | undefined>(undefined);

type Props = {
  show?: boolean;
  /** For the box. */
  className?: string;
  /** Lets the user drag the box, except by elements with the class `cancel-dragging`. */
  draggable?: boolean;
  /** Called for a click outside or the Escape key; without it the dialog closes only by its own buttons. */
  onCancelModal?: () => void;
  /** The name of a dialog without a title. */
  ariaLabel?: string;
  children?: ReactNode;
};

export const Modal = ({ show = true, ...props }: Props) => (show ? <OpenModal {...props} /> : null);

const OpenModal = (props: Omit<Props, "show">) => {
  useOpenDialog();
  const portal = document.getElementById(PORTAL);
  const [, redraw] = useReducer((times: number) => times + 1, 0);
  useLayoutEffect(() => {
    // a dialog that renders together with the page finds its container only now
    if (document.getElementById(PORTAL) !== portal) redraw();
  });
  return portal && createPortal(<Frame {...props} />, portal);
};

const Frame = ({ className, draggable, onCancelModal, ariaLabel, children }: Omit<Props, "show">) => {
  const { showingSidebarMenu, expandSideBar, modalRef, notePress } = useModal(onCancelModal);
  const overlay = useRef<HTMLDivElement>(null);
  const titleId = useId();

  useLayoutEffect(() => {
    // a field that requested the focus keeps it
    if (!modalRef.current?.contains(document.activeElement)) modalRef.current?.focus();
  }, [modalRef]);

  const place = !showingSidebarMenu ? "standalone" : expandSideBar ? "modal" : "reducedBar";
  const box = {
    ref: modalRef,
    role: "dialog",
    "aria-modal": true,
    "aria-label": ariaLabel,
    "aria-labelledby": ariaLabel ? undefined : titleId,
    tabIndex: -1,
    className: classNames(styles.box, styles[place], className),
    // in the capture phase, because an open menu stops the event
    onMouseDownCapture: notePress,
    children: <TitleId value={titleId}>{children}</TitleId>,
  };
  return (
    <div ref={overlay} className={classNames(styles.overlay, styles[`${place}Overlay`])}>
      {/* The menu beside the dialog stays clickable. An empty frame represents the confirmation view, which has the
          keyboard focus. */}
      <FocusScope contain={Boolean(children)}>
        {draggable ? <Draggable bounds={overlay} {...box} /> : <div {...box} />}
      </FocusScope>
    </div>
  );
};

/** The heading that names a dialog. */
export const ModalTitle = ({ className, children }: { className?: string; children?: ReactNode }) => (
  <h2 id={use(TitleId)} className={classNames(styles.title, className)}>
    {children}
  </h2>
);
