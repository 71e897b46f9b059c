/*
 * Shows the parts that surround a page: side bar, tabbed page, plain header, notices and error
 * screen. Samples that depend on a route or store state have a Placed of their own, so a path or
 * dispatched action in one is kept apart from the rest.
 */
import { KeyBlueButton, SlateGrayButton } from "#app/components/buttons/index.ts";
import { ErrorScreen } from "#app/components/ErrorScreen/index.ts";
import { StandaloneHeader, TabbedPage, TitleHeader } from "#app/components/layout/index.ts";
import { SideBar } from "#app/components/SideBar/index.ts";
import { Snackbar } from "#app/components/Snackbar/index.ts";
import { useDispatch } from "#app/store/react.ts";
import { Placed } from "#test/gallery/Placed.tsx";
import { Sample } from "#test/gallery/Sample.tsx";

/**
 * Date.now() gives milliseconds, so dividing by 1000 yields seconds, and the last block lies 200
 * seconds before this module was loaded. The value is computed once and does not move while the
 * page stays open.
 */
const chain = { grpc: { currentBlockHeight: 912_345, recentBlockTimestamp: Date.now() / 1000 - 200, peersCount: 8 } };

/**
 * The path comes from the label in lower case: "Receive" gives /transactions/receive, the very
 * path on which the tabbed sample starts. Renaming that label would leave the sample without a
 * matching tab.
 */
const tabs = ["Send", "Receive", "History"].map((label) => ({
  label,
  path: `/transactions/${label.toLowerCase()}`,
  content: <p>What belongs to {label}</p>,
}));

/**
 * A component of its own because useDispatch is a hook that must run below the surrounding Placed.
 * The buttons dispatch plain actions directly, so a notice appears without the request that would
 * normally precede it.
 */
const Notices = () => {
  const dispatch = useDispatch();
  return (
    <>
      <KeyBlueButton onClick={() => dispatch({ type: "RENAMEACCOUNT_SUCCESS" })}>A success</KeyBlueButton>
      <SlateGrayButton onClick={() => dispatch({ type: "GETNEXTACCOUNT_FAILED", error: "name is taken" })}>
        A failure
      </SlateGrayButton>
      <Snackbar />
    </>
  );
};

export const title = "Page frame";

export default () => (
  <>
    <Sample title="Side bar" top>
      <div style={{ display: "flex", height: 620 }}>
        <Placed path="/transactions" state={chain}>
          <SideBar />
        </Placed>
      </div>
    </Sample>
    <Sample title="A page with tabs" wide bare>
      <div style={{ width: "100%", height: 320 }}>
        <Placed path="/transactions/receive">
          <TabbedPage
            tabs={tabs}
            header={<TitleHeader title="On-chain Transactions" iconType="transactions" docUrl="https://docs.example" />}
          />
        </Placed>
      </div>
    </Sample>
    <Sample title="The header of a page without tabs" wide>
      <StandaloneHeader
        title="Accounts"
        iconType="accounts"
        description="Accounts keep apart what belongs to different purposes."
        actionButton={<KeyBlueButton>Add new</KeyBlueButton>}
      />
    </Sample>
    <Sample title="Notices">
      <Placed>
        <Notices />
      </Placed>
    </Sample>
    <Sample title="A screen that cannot be shown">
      <Placed>
        <ErrorScreen />
      </Placed>
    </Sample>
  </>
);
