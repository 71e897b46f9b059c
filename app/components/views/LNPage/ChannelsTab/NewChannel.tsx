/*
 * Draws the form for a new channel, while useNewChannel keeps its values and decides whether it
 * can be submitted. Typing, pasting or clearing, the search and the recent nodes all go through
 * onNodeChanged, so a node gets the same trimming and check whichever way it was entered. The push
 * amount is offered off the main net alone. After a channel was opened, the hook empties the form.
 */
import { useIntl } from "react-intl";
import { CvUiButton, SearchForNodesButton } from "#app/components/buttons/index.ts";
import { PasteOrClear, TavInput, TextInput } from "#app/components/inputs/index.ts";
import { T } from "#app/i18n/T.tsx";
import { Actions, Panel } from "../Frame/Frame.tsx";
import styles from "./NewChannel.module.css";
import { useNewChannel } from "./useNewChannel.ts";

/** The form for opening a channel with a node that was typed, pasted, found, or used before. */
export const NewChannel = () => {
  // The button at the end needs canOpen and no opening in progress. The second condition keeps
  // another click from requesting a second channel while the first request runs.
  const form = useNewChannel();
  // nodeError is a message descriptor, or undefined if there is nothing to complain about. It is
  // formatted in the render, so the text follows the current language. It stays undefined for a
  // node that came from the location, until the field is changed.
  const { node, nodeError, isMainNet, recentNodes, opening } = form;
  const { formatMessage } = useIntl();
  // The recent nodes are cut to 4 on the main net and 6 elsewhere, so with five of them the main
  // net shows four and another net all five. A click passes just the public key, not an address,
  // and leaves the amounts as they are. The text for no nodes depends on the full list, not on the
  // cut one.
  return (
    <Panel>
      <div className={styles.title}>
        <T
          id="ln.openChannel.connectTo"
          m="Connect to a Counterparty Node to create a channel and start using Lightning Network."
        />
      </div>
      <div className={styles.counterpartyWrapper}>
        <TextInput
          id="counterpartyNode"
          newBiggerFontStyle
          className={styles.counterpartyInput}
          label={<T id="ln.channelsTab.counterpartyNode" m="Counterparty Node" />}
          placeholder={formatMessage({
            id: "ln.channelsTab.counterpartyNodePlaceholder",
            defaultMessage: "NodePubKey@ip:port",
          })}
          value={node}
          showErrors
          invalid={Boolean(nodeError)}
          invalidMessage={nodeError && formatMessage(nodeError)}
          showSuccess={form.nodeShowSuccess}
          successMessage={<T id="ln.channelsTab.nodeSuccessMsg" m="Valid PubKey" />}
          onChange={({ target }) => form.onNodeChanged(target.value)}
        >
          <PasteOrClear value={node} onChange={form.onNodeChanged} />
        </TextInput>
        {!form.hideSearchBt && <SearchForNodesButton recentNodes={recentNodes} onSubmit={form.onNodeChanged} />}
      </div>
      <div className={styles.amounts}>
        <TavInput
          id="localAmtAtoms"
          newBiggerFontStyle
          label={<T id="ln.channelsTab.localAmt" m="Amount to Commit" />}
          placeholder={formatMessage({
            id: "ln.channelsTab.localAmtPlaceholder",
            defaultMessage: "Amount of TAV to commit to channel",
          })}
          amount={form.localAmtAtoms}
          onChangeAmount={form.onLocalAmtChanged}
        />
        {!isMainNet && (
          <TavInput
            id="pushAmtAtoms"
            newBiggerFontStyle
            label={<T id="ln.channelsTab.pushAmount" m="Push Amount (optional)" />}
            placeholder={formatMessage({
              id: "ln.channelsTab.pushAmountPlaceholder",
              defaultMessage: "Amount of TAV to push to channel",
            })}
            amount={form.pushAmtAtoms}
            onChangeAmount={form.onPushAmtChanged}
          />
        )}
      </div>
      <div className={styles.recentNodesContainer}>
        <h3>
          <T id="ln.openChannel.recentNodes" m="Recent Nodes" />
        </h3>
        {recentNodes.slice(0, isMainNet ? 4 : 6).map(({ pubKey, alias }) => (
          <button type="button" key={pubKey} onClick={() => form.onNodeChanged(pubKey)}>
            {alias}
          </button>
        ))}
        {recentNodes.length === 0 && <T id="ln.openChannel.emptyRecentNodes" m="No nodes yet" />}
      </div>
      <Actions>
        <CvUiButton disabled={opening || !form.canOpen} loading={opening} onClick={form.onOpenChannel}>
          <T id="ln.openChannel.createChannelBt" m="Create Channel" />
        </CvUiButton>
      </Actions>
    </Panel>
  );
};
