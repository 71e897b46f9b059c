/*
 * Keeps an error thrown while a screen renders from taking down the rest of the page. The function
 * component reads the path with a hook, which a class cannot do, and passes it to the class that
 * catches the error.
 */
import { Component, type ReactNode } from "react";
import { useLocation } from "react-router";
import { logError } from "#app/actions/core/errorLog.ts";
import { ErrorScreen } from "./ErrorScreen.tsx";

type Props = { place: string; children: ReactNode };
type State = { place: string; hasFailed: boolean };

class Boundary extends Component<Props, State> {
  /**
   * The path is kept in the state because getDerivedStateFromProps sees no earlier props to
   * compare with.
   */
  override state: State = { place: this.props.place, hasFailed: false };

  /**
   * React merges this into the state, so place survives and the error screen stays until the path
   * changes.
   */
  static getDerivedStateFromError = () => ({ hasFailed: true });

  /** Reset the error when the route changes. */
  static getDerivedStateFromProps = ({ place }: Props, state: State) =>
    place === state.place ? null : { place, hasFailed: false };

  override componentDidCatch(error: unknown) {
    logError("A screen could not be drawn", error);
  }

  override render() {
    return this.state.hasFailed ? <ErrorScreen /> : this.props.children;
  }
}

/** An error boundary for a screen: when it throws, the navigation still works. */
export const ScreenBoundary = ({ children }: { children: ReactNode }) => (
  <Boundary place={useLocation().pathname}>{children}</Boundary>
);
