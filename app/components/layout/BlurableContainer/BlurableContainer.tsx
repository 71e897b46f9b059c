import type { ReactNode } from "react";
import { classNames } from "#app/du-do/index.ts";
import styles from "./BlurableContainer.module.css";
import { useModalVisible } from "./useModalVisible.ts";

/** While a dialog is open, the content is blurred and inert. */
export const BlurableContainer = ({ className, children }: { className?: string; children?: ReactNode }) => {
  const { modalVisible } = useModalVisible();
  return (
    <div className={classNames(className, modalVisible && styles.blur)} inert={modalVisible}>
      {children}
    </div>
  );
};
