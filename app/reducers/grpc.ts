/**
 * Everything the page has loaded from the open wallet's daemon. One slice, in which each feature has a module in
 * `grpc/` with its fields, payloads and rows. To add a part, join it here.
 */
import { joinSlices } from "./core/slice.ts";
import { type AccountsPayloads, accounts } from "./grpc/accounts.ts";
import { type ChainPayloads, chain } from "./grpc/chain.ts";
import { type MessagesPayloads, messages } from "./grpc/messages.ts";
import { type PrivacyPayloads, privacy } from "./grpc/privacy.ts";
import { type ServicesPayloads, services } from "./grpc/services.ts";
import { type StakingPayloads, staking } from "./grpc/staking.ts";
import { type TransactionsPayloads, transactions } from "./grpc/transactions.ts";
import { type VotingPayloads, voting } from "./grpc/voting.ts";

export type GrpcPayloads = ServicesPayloads &
  ChainPayloads &
  AccountsPayloads &
  TransactionsPayloads &
  StakingPayloads &
  VotingPayloads &
  PrivacyPayloads &
  MessagesPayloads;

export const grpc = joinSlices(services, chain, accounts, transactions, staking, voting, privacy, messages);
