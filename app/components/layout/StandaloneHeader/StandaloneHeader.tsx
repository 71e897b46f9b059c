/*
 * Stacks a title row on a description. The action button goes to the title row as its optional
 * button, so the description's own button slot stays empty.
 */
import type { ReactNode } from "react";
import { DescriptionHeader } from "../DescriptionHeader/DescriptionHeader.tsx";
import { TitleHeader, type TitleHeaderProps } from "../TitleHeader/TitleHeader.tsx";
import styles from "./StandaloneHeader.module.css";

type Props = Omit<TitleHeaderProps, "optionalButton"> & { description?: ReactNode; actionButton?: ReactNode };

export const StandaloneHeader = ({ description, actionButton, ...title }: Props) => (
  <div className={styles.header}>
    <TitleHeader {...title} optionalButton={actionButton} />
    <DescriptionHeader description={description} />
  </div>
);
