/*
 * Renders a box with an icon and content, both chosen or styled by the message's kind. Errors get
 * the role "alert", which screen readers announce at once; the other kinds are plain notes.
 */
import type { ReactNode } from "react";
import { classNames } from "./classNames.ts";
import { Icon } from "./Icon.tsx";
import type { IconType } from "./iconPaths.ts";
import styles from "./Message.module.css";

type MessageKind = "info" | "success" | "warning" | "error";

/**
 * The Record type makes a new kind without an icon a compile error.
 */
const icons: Record<MessageKind, IconType> = { info: "info", success: "check", warning: "alert", error: "alert" };

type MessageProps = { kind?: MessageKind; className?: string; children: ReactNode };

/** A message that the user should read before continuing. */
export const Message = ({ kind = "info", className, children }: MessageProps) => (
  <div className={classNames(styles.message, styles[kind], className)} role={kind === "error" ? "alert" : "note"}>
    <Icon type={icons[kind]} className={styles.mark} />
    <div className={styles.text}>{children}</div>
  </div>
);
