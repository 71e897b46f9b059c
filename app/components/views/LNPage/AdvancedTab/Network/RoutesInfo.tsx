/*
 * Displays the answer to a route query: the amount and key that were asked for, the probability of
 * success, and one panel per route with its hops. The key and the amount are passed in by the
 * caller and not read from the answer, so the caller must make sure that they belong to these
 * routes. Network does so by hiding this view after any edit of its input.
 */
import { CopyableText, LabelledValues, Subtitle } from "#app/components/shared/index.ts";
import type { LNRoutes } from "#app/constants/lightning.ts";
import { T } from "#app/i18n/T.tsx";
import { FlatBalance } from "../../Channel/FlatBalance.tsx";
import { Panel } from "../../Frame/Frame.tsx";
import styles from "./RoutesInfo.module.css";

/**
 * Taken from the response type, like the props of RoutesInfo, so both follow a change there.
 */
type Route = LNRoutes["routesList"][number];

/** The routes by which an amount can reach a node. */
export const RoutesInfo = ({ nodeID, amount, routes }: { nodeID: string; amount: number; routes: LNRoutes }) => (
  <div className={styles.routesInfo}>
    <Panel>
      <LabelledValues
        values={[
          { label: <T id="ln.routesInfo.amount" m="Amount" />, value: <FlatBalance amount={amount} /> },
          { label: <T id="ln.routesInfo.probability" m="Probability of success" />, value: routes.successProb },
        ]}
      />
      <LabelledValues
        className={styles.publicKey}
        values={[{ label: <T id="ln.routesInfo.pubkey" m="Public Key" />, value: nodeID }]}
      />
    </Panel>
    <Subtitle title={<T id="ln.routesInfo.routesList" m="Routes" />} />
    {routes.routesList.map((route, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: routes have no id
      <RouteInfo key={index} route={route} />
    ))}
  </div>
);

/**
 * Shows the route's totals above a table of its hops in the order received. Hops are numbered from
 * 0, so a route with three hops shows 0, 1 and 2. The rows use the public key as their React key,
 * which relies on a node appearing once within a route.
 */
const RouteInfo = ({ route: { totalAmt, totalFees, hopsList } }: { route: Route }) => (
  <Panel>
    <LabelledValues
      values={[
        { label: <T id="ln.routesInfo.routeAmount" m="Total amount" />, value: <FlatBalance amount={totalAmt} /> },
        { label: <T id="ln.routesInfo.routeFees" m="Total fees" />, value: <FlatBalance amount={totalFees} /> },
      ]}
    />
    <table className={styles.hopsGrid}>
      <thead>
        <tr>
          <th>
            <T id="ln.routesInfo.hop" m="Hop" />
          </th>
          <th>
            <T id="ln.routesInfo.hopFee" m="Fee" />
          </th>
          <th>
            <T id="ln.routesInfo.hopPubkey" m="Public Key" />
          </th>
        </tr>
      </thead>
      <tbody>
        {hopsList.map(({ fee, pubKey }, index) => (
          <tr key={pubKey}>
            <td>{index}</td>
            <td>{fee}</td>
            <td>
              <CopyableText>{pubKey}</CopyableText>
            </td>
          </tr>
        ))}
      </tbody>
    </table>
  </Panel>
);
