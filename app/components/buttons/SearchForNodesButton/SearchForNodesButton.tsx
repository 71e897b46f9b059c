/*
 * Joins a search button to the dialog that finds a node, and leaves opening it to `ModalButton`.
 */
import type { ReactNode } from "react";
import { SearchForNodesModal } from "#app/components/modals/SearchForNodesModal/SearchForNodesModal.tsx";
import { ButtonIcon } from "#app/du-do/index.ts";
import type { RecentNode } from "#app/selectors/ln.ts";
import { ModalButton } from "../ModalButton/ModalButton.tsx";

type Props = {
  className?: string;
  recentNodes: readonly RecentNode[];
  /** Called with the public key of the chosen node. */
  onSubmit: (pubKey: string) => void;
  buttonLabel?: ReactNode;
};

type TriggerProps = { className?: string; onClick?: () => void; children?: ReactNode };

/**
 * Defined outside the component to stay the same between renders; a new function each time would
 * make React remount the button.
 */
const SearchButton = ({ className, onClick, children }: TriggerProps) => (
  <ButtonIcon
    type="search"
    iconBackgroundColor="var(--accent-blue)"
    aria-label="Search For Nodes"
    className={className}
    onClick={onClick}
  >
    {children}
  </ButtonIcon>
);

/**
 * The two components come after the spread, so props can't override them.
 */
export const SearchForNodesButton = ({ recentNodes, ...props }: Props) => (
  <ModalButton
    {...props}
    buttonComponent={SearchButton}
    modalComponent={SearchForNodesModal}
    recentnodes={recentNodes}
  />
);
