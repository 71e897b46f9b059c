import type { ReactNode } from "react";
import { type ExternalPage, useExternalPage } from "./useExternalPage.ts";

type Props = ExternalPage & { className?: string; children?: ReactNode };

export const ExternalLink = ({ className, children, ...page }: Props) => {
  const open = useExternalPage(page);
  return (
    // biome-ignore lint/a11y/useValidAnchor: the click handler opens the page; `href` makes the link focusable
    <a
      href="#"
      className={className}
      onClick={(event) => {
        event.preventDefault();
        open();
      }}
    >
      {children}
    </a>
  );
};
