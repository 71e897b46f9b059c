/*
 * Lets the user look up a node by its key, or the routes by which an amount can reach one. The two
 * tabs only send requests; the answers come back through the store by way of useNetwork. One
 * status area below the tabs then picks what to show from the error, the loading flag and the
 * active tab. The route form keeps its own input, because the result is displayed together with
 * the key and amount that were asked for.
 */
import { type ReactNode, useState } from "react";
import { useIntl } from "react-intl";
import { KeyBlueButton } from "#app/components/buttons/index.ts";
import { SimpleLoading } from "#app/components/indicators/index.ts";
import { TavInput, TextInput } from "#app/components/inputs/index.ts";
import { Icon, Tab, Tabs } from "#app/du-do/index.ts";
import { errorMessage, hasReason } from "#app/helpers/errors.ts";
import { T } from "#app/i18n/T.tsx";
import { Panel } from "../../Frame/Frame.tsx";
import styles from "./Network.module.css";
import { NodeInfo } from "./NodeInfo.tsx";
import { RoutesInfo } from "./RoutesInfo.tsx";
import { useNetwork } from "./useNetwork.ts";

/** The length of a public key in hexadecimal. */
const KEY_LENGTH = 66;

/**
 * The index of the first tab below. It has to change if the tabs are reordered, as result() uses
 * it to choose between node and routes.
 */
const QUERY_NODE = 0;

/** Searches for a node, or for the routes to one. */
export const Network = () => {
  const { nodeInfo, error, routesInfo, isLoading, getNodeInfo, getRoutesInfo } = useNetwork();
  const { formatMessage } = useIntl();
  const [activeTab, setActiveTab] = useState(QUERY_NODE);
  // The amount is in atoms, and a cleared field counts as 0. The flag showResult records that the
  // routes in the store belong to the present input: each edit resets it, the search button sets
  // it.
  const [query, setQuery] = useState({ nodeID: "", amount: 1, showResult: false });
  const { nodeID, amount, showResult } = query;

  // The order of the checks decides what wins. An error hides everything else on either tab, then
  // loading hides older results, and only then does the tab matter.
  const result = (): ReactNode => {
    if (error) return <NodeInfoError error={error} />;
    if (isLoading) return <SimpleLoading />;
    if (activeTab === QUERY_NODE) return nodeInfo && <NodeInfo nodeInfo={nodeInfo} />;
    // Routes stay in the store after an edit, so without showResult an old answer would appear
    // under a new key or amount.
    if (!showResult || nodeID.length !== KEY_LENGTH || !routesInfo) return null;
    return <RoutesInfo nodeID={nodeID} amount={amount} routes={routesInfo} />;
  };
  return (
    <>
      <Panel>
        <Tabs activeTabIndex={activeTab} onSelectTab={setActiveTab} contentClassName={styles.query}>
          <Tab label={<T id="ln.networkTab.tabQueryNode" m="Query Node" />}>
            <QueryNode getNodeInfo={getNodeInfo} />
          </Tab>
          <Tab label={<T id="ln.networkTab.tabQueryRoute" m="Query Route" />}>
            <div className={styles.queryRoutes}>
              <TextInput
                newBiggerFontStyle
                className={styles.nodeID}
                label={<T id="ln.networkTab.queryRoutes.nodeID" m="Node ID" />}
                value={nodeID}
                onChange={({ target: { value } }) => {
                  // Longer input is refused as a whole, not cut: with 66 characters in the field,
                  // typing one more leaves the text as it was, and so does pasting 70.
                  if (value.length <= KEY_LENGTH) setQuery({ amount, nodeID: value, showResult: false });
                }}
              />
              <TavInput
                newBiggerFontStyle
                label={<T id="ln.networkTab.queryRoutes.value" m="Value" />}
                amount={amount}
                onChangeAmount={({ atomValue }) => setQuery({ nodeID, amount: atomValue || 0, showResult: false })}
              />
              <KeyBlueButton
                ariaLabel={formatMessage({ id: "ln.networkTab.tabQueryRoute", defaultMessage: "Query Route" })}
                onClick={() => {
                  getRoutesInfo(nodeID, amount);
                  // Spreading the query keeps the key and amount that were just sent, which
                  // RoutesInfo displays as its heading.
                  setQuery({ ...query, showResult: true });
                }}
              >
                <Icon type="search" width={16} strokeWidth={2} />
              </KeyBlueButton>
            </div>
          </Tab>
        </Tabs>
      </Panel>
      <div role="status">{result()}</div>
    </>
  );
};

/** Sends the request as soon as the key is complete. */
const QueryNode = ({ getNodeInfo }: { getNodeInfo: (pubKey: string) => void }) => {
  // The text is kept here and not in Network, which needs only the finished request.
  const [text, setText] = useState("");
  return (
    <TextInput
      newBiggerFontStyle
      className={styles.nodeID}
      label={<T id="ln.networkTab.queryNodeId" m="Node ID" />}
      value={text}
      onChange={({ target }) => {
        setText(target.value);
        // Exactly 66 characters trigger the request. At 65 nothing is sent yet, and a 67th
        // character sends nothing either, though the field accepts it.
        if (target.value.length === KEY_LENGTH) getNodeInfo(target.value);
      }}
    />
  );
};

/**
 * An unknown node is an ordinary outcome of a search and gets a translated text. Any other error
 * shows the message taken from the error itself.
 */
const NodeInfoError = ({ error }: { error: unknown }) => (
  <div className={styles.decodingError}>
    {hasReason(error, "NODE_NOT_FOUND") ? (
      <T id="ln.networkTab.queryNode.errNotFound" m="Node not found" />
    ) : (
      errorMessage(error)
    )}
  </div>
);
