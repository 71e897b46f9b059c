/*
 * Draws the simple buttons that `mbb` pairs with dialogs. They hold no state: the click handler
 * comes from whoever renders them. The two without visible text share one translated accessible
 * name, which `DefaultButton` drops when another element labels it.
 */
import type { ReactNode } from "react";
import { useIntl } from "react-intl";
import { classNames, Icon } from "#app/du-do/index.ts";
import { HelpLink, type HelpLinkProps } from "../HelpLink/HelpLink.tsx";
import styles from "./ModalButton.module.css";

type Clicked = { onClick?: () => void; className?: string };

const useInformation = () => useIntl().formatMessage({ id: "controls.information", defaultMessage: "Information" });

/** The class determines the image; the name comes from the surrounding element. */
export const DefaultButton = ({ onClick, className, ariaLabelledBy }: Clicked & { ariaLabelledBy?: string }) => {
  // Called even if `ariaLabelledBy` makes the result unnecessary, because a hook must not be
  // called conditionally.
  const information = useInformation();
  return (
    <button
      type="button"
      className={classNames(styles.bare, className)}
      onClick={onClick}
      aria-labelledby={ariaLabelledBy}
      aria-label={ariaLabelledBy ? undefined : information}
    />
  );
};

/**
 * Picks out the props it passes on, so an `href` among them is dropped and the click is left to
 * `onClick`.
 */
export const HelpLinkButton = ({ icon, onClick, title, subtitle }: HelpLinkProps) => (
  <HelpLink icon={icon} onClick={onClick} title={title} subtitle={subtitle} expand />
);

export const InfoButton = ({ onClick, className }: Clicked) => (
  <button type="button" className={classNames(styles.bare, className)} onClick={onClick} aria-label={useInformation()}>
    <Icon type="info" width={18} height={18} />
  </button>
);

/** A text button. */
export const CivaraLinkButton = ({ onClick, children }: Pick<Clicked, "onClick"> & { children?: ReactNode }) => (
  // biome-ignore lint/a11y/useSemanticElements: it has no address that a browser could follow
  <button type="button" role="link" className={classNames(styles.bare, styles.text)} onClick={onClick}>
    {children}
  </button>
);
