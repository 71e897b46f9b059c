/*
 * Shows loading animations, progress bars and rings, step dots and the placeholders for ended or
 * empty lists. Nearly everything is drawn from fixed values; only Steps holds state, so that its
 * dots respond to clicks.
 */
import { useState } from "react";
import {
  CivaraLoading,
  LinearProgressSmall,
  LoadingMoreTransactionsIndicator,
  NoMoreTicketsIndicator,
  NoMoreTransactionsIndicator,
  NoProposals,
  NoStats,
  NoTicketsIndicator,
  NoTransactions,
  PebbitBounce,
  PebbitBounceXs,
  ProgressRing,
  SimpleLoading,
  StepIndicator,
  TavrelLoading,
} from "#app/components/indicators/index.ts";
import { Sample } from "#test/gallery/Sample.tsx";

/**
 * Starts at index 2 of 4 pages. The state setter is passed directly as onGotoPage, so the value
 * StepIndicator reports becomes the next index without any check.
 */
const Steps = () => {
  const [index, setIndex] = useState(2);
  return <StepIndicator pageCount={4} currentPageIndex={index} onGotoPage={setIndex} />;
};

export const title = "Indicators";

/**
 * The second bar has a range that does not begin at zero: 15 between 10 and 20 is (15 - 10) / (20
 * - 10), or half, while the first stands at a quarter. Rings use their progress value as React
 * key, so a repeated value would clash. The placeholders are keyed by function name, which
 * likewise has to differ among the four.
 */
export default () => (
  <>
    <Sample title="TavrelLoading">
      <div style={{ width: "100%" }}>
        <TavrelLoading />
      </div>
    </Sample>
    <Sample title="CivaraLoading">
      <div style={{ width: "100%" }}>
        <CivaraLoading />
      </div>
    </Sample>
    <Sample title="PebbitBounce">
      <div style={{ flex: 1 }}>
        <PebbitBounce center />
      </div>
      <PebbitBounceXs />
    </Sample>
    <Sample title="Progress, steps, dots" stacked>
      <LinearProgressSmall min={0} max={1} value={0.25} />
      <LinearProgressSmall min={10} max={20} value={15} />
      <div style={{ display: "flex", gap: 20, color: "var(--text-secondary-color)" }}>
        {[0, 30, 75, 100].map((progress) => (
          <ProgressRing key={progress} radius={13} stroke={2} progress={progress} />
        ))}
      </div>
      <Steps />
      <div style={{ display: "flex", gap: 20 }}>
        <span style={{ padding: "8px 16px", borderRadius: 5, background: "var(--button-color)" }}>
          <SimpleLoading />
        </span>
        <span style={{ padding: "8px 16px" }}>
          <SimpleLoading disabled />
        </span>
      </div>
    </Sample>
    <Sample title="The end of a list" stacked>
      <LoadingMoreTransactionsIndicator />
      <NoMoreTransactionsIndicator />
      <NoMoreTicketsIndicator />
    </Sample>
    <Sample title="Nothing to show" wide>
      {[NoTransactions, NoTicketsIndicator, NoStats, NoProposals].map((Placeholder) => (
        <div key={Placeholder.name} style={{ flex: 1 }}>
          <Placeholder />
        </div>
      ))}
    </Sample>
  </>
);
