/*
 * Shows the status badges for channels, invoices and payments, and a button for finding nodes. The
 * same made-up nodes feed the store's graph and, cut to the first two, the button's recent nodes.
 */
import { SearchForNodesButton } from "#app/components/buttons/index.ts";
import { LNChannelStatus, LNInvoiceStatus, LNPaymentStatus } from "#app/components/shared/index.ts";
import type { LNGraph } from "#app/constants/lightning.ts";
import styles from "#test/gallery/gallery.module.css";
import { Placed } from "#test/gallery/Placed.tsx";
import { Sample } from "#test/gallery/Sample.tsx";

/**
 * Builds a key of 66 characters: "00" followed by 32 times "b7" for the first node. The index
 * keeps the keys distinct, and the last node has an empty alias.
 */
const nodes = ["Alder", "Birch", "Cedar", ""].map((alias, index) => ({ alias, pubKey: `0${index}`.padEnd(66, "b7") }));

export const title = "Lightning";

/**
 * The cast is needed because the nodes carry just alias and pubKey; any other field of the type
 * would be undefined at run time.
 */
export default () => (
  <Placed state={{ ln: { describeGraph: { nodeList: nodes as LNGraph["nodeList"] } } }}>
    <Sample title="LNChannelStatus">
      {["active", "pending", "closed"].map((status) => (
        <LNChannelStatus key={status} channel={{ status }} />
      ))}
    </Sample>
    <Sample title="LNInvoiceStatus">
      {["open", "settled", "expired", "canceled"].map((status) => (
        <LNInvoiceStatus key={status} status={status} />
      ))}
    </Sample>
    <Sample title="LNPaymentStatus">
      {["confirmed", "pending", "failed"].map((status) => (
        <LNPaymentStatus key={status} status={status} />
      ))}
    </Sample>
    <Sample title="SearchForNodesButton">
      <SearchForNodesButton recentNodes={nodes.slice(0, 2)} onSubmit={(key) => console.info(key)} />
    </Sample>
    <div id="modal-portal" className={styles.dialogs} />
  </Placed>
);
