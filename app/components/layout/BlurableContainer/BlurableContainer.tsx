import type { ReactNode } from "react";
import { classNames } from "#app/du-do/index.ts";
import styles from "./BlurableContainer.module.css";
import { useModalVisible } from "./useModalVisible.ts";

/** Steps back while a dialog is open: blurred, and out of reach of keyboard and screen reader. */
export const BlurableContainer = ({ className, children }: { className?: string; children?: ReactNode }) => {
  const { modalVisible } = useModalVisible();
  return (
    <div className={classNames(className, modalVisible && styles.blur)} inert={modalVisible}>
      {children}
    </div>
  );
};
