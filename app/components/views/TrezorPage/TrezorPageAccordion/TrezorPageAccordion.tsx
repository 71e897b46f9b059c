/*
 * Keeps the open state of one section and lets VerticalAccordion draw it. It takes the same props
 * as TrezorPageSection, so either can serve as the container of a section.
 */
import { useState } from "react";
import { VerticalAccordion } from "#app/components/shared/VericalAccordion/index.ts";
import type { ContainerProps } from "../TrezorPageSection/TrezorPageSection.tsx";
import styles from "./TrezorPageAccordion.module.css";

/** A section that its heading expands and collapses. */
export const TrezorPageAccordion = ({ label, children }: ContainerProps) => {
  // A section starts collapsed, and since the state is local, it does so again after each new
  // mount.
  const [isOpen, setIsOpen] = useState(false);
  return (
    <VerticalAccordion
      className={styles.accordion}
      headerClassName={styles.verticalAccordionHeader}
      childrenClassName={styles.accordionChildren}
      arrowClassName={styles.accordionArrow}
      activeArrowClassName={styles.activeAccordionArrow}
      header={<h2 className={styles.title}>{label}</h2>}
      show={isOpen}
      onToggleAccordion={() => setIsOpen(!isOpen)}
    >
      {children}
    </VerticalAccordion>
  );
};
