/** The helpers that components import under one namespace. */
import { type ComponentType, createElement, type ReactNode } from "react";

export * from "./addresses.ts";
export * from "./arrays.ts";
export * from "./byteActions.ts";
export * from "./civara.ts";
export * from "./dateFormat.ts";
export * from "./displayWalletGradients.ts";
export * from "./dom.ts";
export * from "./msgTx.ts";
export * from "./scripts.ts";
export * from "./strings.ts";
export * from "./tickets.ts";
export * from "./transactions.ts";

const nameOf = <P>(component: ComponentType<P>): string => component.displayName || component.name;

/** Renders the component only when it has children. */
export const kidCheck = <P extends { children?: ReactNode }>(component: ComponentType<P>): ComponentType<P> =>
  Object.assign((props: P) => (props.children ? createElement(component, props) : null), {
    displayName: `KidChecked: ${nameOf(component)}`,
  });

/** Adds a property `show` to the component, true by default. */
export const showCheck = <P extends object>(component: ComponentType<P>): ComponentType<P & { show?: boolean }> =>
  Object.assign(
    ({ show = true, ...props }: P & { show?: boolean }) =>
      show ? createElement(component, props as unknown as P) : null,
    { displayName: `ShowChecked: ${nameOf(component)}` },
  );
