/*
 * Shows a dialog that finds a Lightning node by name or public key and hands the chosen key to the
 * parent. The hook holds the typed text and derives the matches from it. Typing and the paste or
 * clear control both write to that one text. While it is empty the dialog offers the recent nodes,
 * otherwise the search results, and both go through the same `list` helper.
 */
import type { ReactNode } from "react";
import { TextInput } from "#app/components/inputs/Input/Input.tsx";
import { PasteOrClear } from "#app/components/inputs/PasteOrClear/PasteOrClear.tsx";
import { T } from "#app/i18n/T.tsx";
import type { RecentNode } from "#app/selectors/ln.ts";
import { CloseMark } from "../Modal/CloseMark.tsx";
import { Modal, ModalTitle } from "../Modal/Modal.tsx";
import { NodeListElement } from "./NodeListElement.tsx";
import styles from "./SearchForNodesModal.module.css";
import { useSearchForNodesModal } from "./useSearchForNodesModal.ts";

export type SearchForNodesModalProps = {
  show?: boolean;
  onCancelModal?: () => void;
  /** Called with the public key of the chosen node. */
  onSubmit?: (pubKey: string) => void;
  /**
   * Drawn in the given order. Public keys must be unique, since they serve as React keys.
   */
  recentnodes: readonly RecentNode[];
};

/**
 * Limits the drawn rows, not the search.
 */
const SHOWN_NODES = 5;

/** Searches the nodes of the Lightning network. The search text is kept until a node is chosen. */
export const SearchForNodesModal = ({ show, onCancelModal, onSubmit, recentnodes }: SearchForNodesModalProps) => {
  const { node, setNode, searchResults, intl } = useSearchForNodesModal();
  // Clears the text along with the choice, so a dialog that stays mounted starts with the recent
  // nodes next time. Cancelling does not pass through here and leaves the text alone.
  const choose = (pubKey: string) => {
    setNode("");
    onSubmit?.(pubKey);
  };
  // The title is made by the caller from the full result: with 12 matches it says 12 above five
  // rows. The empty message can appear for a search only, because an empty recent list is not
  // drawn.
  const list = (title: ReactNode, nodes: readonly RecentNode[]) => (
    <div className={styles.list}>
      <h3 className={styles.listTitle}>{title}</h3>
      {nodes.slice(0, SHOWN_NODES).map(({ pubKey, alias }) => (
        <NodeListElement key={pubKey} alias={alias} pubKey={pubKey} onNodeSelected={choose} />
      ))}
      {nodes.length === 0 && <T id="ln.searchForNodesModal.emptySearchResult" m="No matching nodes found" />}
    </div>
  );
  return (
    <Modal show={show} className={styles.modal} onCancelModal={onCancelModal}>
      <CloseMark onClick={onCancelModal} />
      <ModalTitle className={styles.title}>
        <T id="ln.searchForNodesModal.title" m="Search For Nodes" />
      </ModalTitle>
      <TextInput
        newBiggerFontStyle
        autoFocus
        className={styles.searchInput}
        label={<T id="ln.searchForNodesModal.searchInputLabel" m="Search the Network or Paste Public Key" />}
        placeholder={intl.formatMessage({
          id: "ln.searchForNodesModal.searchInputPlaceholder",
          defaultMessage: "Search the network by their name or Paste the Public Key",
        })}
        value={node}
        onChange={({ target }) => setNode(target.value)}
      >
        <PasteOrClear
          value={node}
          clearLabel="Clear NodePubKey"
          pasteLabel={<T id="ln.searchForNodesModal.paste" m="Paste NodePubKey@ip:port" />}
          onChange={setNode}
        />
      </TextInput>
      {node
        ? list(
            <T
              id="ln.searchForNodesModal.searchResults"
              m="Search Results ({count})"
              values={{ count: searchResults.length }}
            />,
            searchResults,
          )
        : recentnodes.length > 0 && list(<T id="ln.searchForNodesModal.recentNodes" m="Recent Nodes" />, recentnodes)}
    </Modal>
  );
};
