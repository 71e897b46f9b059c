import type { ComponentProps, ComponentType, ReactNode } from "react";
import { AnimatedLinearProgressFull } from "#app/components/indicators/index.ts";
import { Message } from "#app/du-do/index.ts";
import { LoaderBarContainer, type LoaderBarContainerProps } from "../helpers/index.ts";
import styles from "./GetStartedMachinePage.module.css";

type Props = ComponentProps<typeof AnimatedLinearProgressFull> & {
  /** The state's own screen, or what lies over it. */
  StateComponent?: ReactNode;
  availableWalletsError?: ReactNode;
  error?: ReactNode;
  /** What the full node last warned of. */
  daemonWarning?: ReactNode;
  showLoaderBar?: boolean;
  loaderBarContainer?: ComponentType<LoaderBarContainerProps>;
};

/** One step on the road from the launch to the open wallet: its screen, what went wrong, and how far the start is. */
export const GetStartedMachinePage = ({
  StateComponent,
  error,
  availableWalletsError,
  daemonWarning,
  showLoaderBar = true,
  loaderBarContainer: Container = LoaderBarContainer,
  ...progress
}: Props) => (
  <>
    {[error, availableWalletsError].filter(Boolean).map((text, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: there are only these two
      <Message key={index} kind="error" className={styles.launchError}>
        {text}
      </Message>
    ))}
    {daemonWarning && (
      <Message kind="warning" className={styles.daemonWarning}>
        {daemonWarning}
      </Message>
    )}
    {StateComponent}
    {showLoaderBar && (
      <Container className={styles.loaderBar} loaderBar={<AnimatedLinearProgressFull {...progress} error={error} />} />
    )}
  </>
);
