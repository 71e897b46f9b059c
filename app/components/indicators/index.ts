/** Indicators for loading, progress, and the end of a list. */

export { AnimatedLinearProgressFull } from "./AnimatedLinearProgressFull/AnimatedLinearProgressFull.tsx";
export { CivaraLoading } from "./CivaraLoading/CivaraLoading.tsx";
export { LinearProgressSmall } from "./LinearProgress/LinearProgressSmall.tsx";
export { LoaderBarBottom } from "./LoaderBarBottom/LoaderBarBottom.tsx";
export { LoadingMoreTicketsIndicator } from "./LoadingMoreTickets/LoadingMoreTickets.tsx";
export { LoadingMoreTransactionsIndicator } from "./LoadingMoreTransactions/LoadingMoreTransactions.tsx";
export {
  NoMoreTicketsIndicator,
  NoMoreTransactionsIndicator,
  NoProposals,
  NoStats,
  NoTicketsIndicator,
  NoTransactions,
  NothingFound,
} from "./NoMoreIndicators/NoMoreIndicators.tsx";
export { PebbitBounce, PebbitBounceXs } from "./PebbitBounce/PebbitBounce.tsx";
export { ProgressRing } from "./ProgressRing/ProgressRing.tsx";
export { RescanProgress } from "./RescanProgress/RescanProgress.tsx";
export { SimpleLoading } from "./SimpleLoading/SimpleLoading.tsx";
export { StepIndicator } from "./StepIndicator/StepIndicator.tsx";
export { TavrelLoading } from "./TavrelLoading/TavrelLoading.tsx";
