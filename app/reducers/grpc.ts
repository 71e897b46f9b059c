/**
 * What the page knows of the open wallet through its daemon. One slice, of which each feature keeps its part in a module
 * in `grpc/`: its fields, what its actions carry, and its rules. To add a part, join it here.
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
