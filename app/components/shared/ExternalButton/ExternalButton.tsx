import type { ComponentType, MouseEventHandler, ReactNode } from "react";
import { Button, type ButtonProps } from "#app/du-do/index.ts";
import { type ExternalPage, useExternalPage } from "../ExternalLink/index.ts";

type Clickable = { onClick?: MouseEventHandler<HTMLButtonElement>; children?: ReactNode };

type Props<Own extends Clickable> = ExternalPage & {
  /** Renders the button instead of the default one, and receives all other properties. */
  ButtonComponent?: ComponentType<Own>;
} & Omit<Own, "onClick">;

/** A button that opens a web page. */
export const ExternalButton = <Own extends Clickable = ButtonProps>({
  href,
  hrefTestNet,
  ButtonComponent = Button as unknown as ComponentType<Own>,
  ...props
}: Props<Own>) => {
  const onClick = useExternalPage({ href, hrefTestNet });
  return <ButtonComponent {...(props as unknown as Own)} onClick={onClick} />;
};
