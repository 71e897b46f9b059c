import type { ReactNode } from "react";
import { SearchForNodesModal } from "#app/components/modals/SearchForNodesModal/SearchForNodesModal.tsx";
import { Button, Icon } from "#app/du-do/index.ts";
import type { RecentNode } from "#app/selectors/ln.ts";
import { ModalButton } from "../ModalButton/ModalButton.tsx";

type Props = {
  className?: string;
  recentNodes: readonly RecentNode[];
  /** Gets the public key of the node that was chosen. */
  onSubmit: (pubKey: string) => void;
  buttonLabel?: ReactNode;
};

const SearchButton = ({
  className,
  onClick,
  children,
}: {
  className?: string;
  onClick?: () => void;
  children?: ReactNode;
}) => (
  <Button className={className} onClick={onClick} aria-label="Search For Nodes">
    {children}
  </Button>
);

export const SearchForNodesButton = ({ recentNodes, buttonLabel, ...props }: Props) => (
  <ModalButton
    {...props}
    buttonComponent={SearchButton}
    modalComponent={SearchForNodesModal}
    buttonLabel={buttonLabel ?? <Icon type="search" width={16} strokeWidth={2} />}
    recentnodes={recentNodes}
  />
);
