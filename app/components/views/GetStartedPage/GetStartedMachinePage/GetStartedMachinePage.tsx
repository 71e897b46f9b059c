import type { ComponentProps, ComponentType, ReactNode } from "react";
import { AnimatedLinearProgressFull } from "#app/components/indicators/index.ts";
import { Message } from "#app/du-do/index.ts";
import { LoaderBarContainer, type LoaderBarContainerProps } from "../helpers/index.ts";
import styles from "./GetStartedMachinePage.module.css";

type Props = ComponentProps<typeof AnimatedLinearProgressFull> & {
  /** The state's own screen, or one that is shown over it. */
  StateComponent?: ReactNode;
  availableWalletsError?: ReactNode;
  error?: ReactNode;
  /** The full node's last warning. */
  daemonWarning?: ReactNode;
  showLoaderBar?: boolean;
  loaderBarContainer?: ComponentType<LoaderBarContainerProps>;
};

/** The screen for one state of the start, with its error and the progress bar. */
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
