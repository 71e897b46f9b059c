/** The simulated proposal server: answers the wallet's requests with the network's proposals. */
import { join } from "node:path";
import type { BallotVote } from "#app/constants/records.ts";
import type { Network } from "#simnet/chain/client.ts";
import type { Call, Routes } from "./http.ts";
import { BadRequest } from "./http.ts";
import { Proposals, type Stage } from "./proposals.ts";

/**
 * Each stage becomes a key of the inventory, with an empty list when no proposal is in it.
 */
const STAGES: readonly Stage[] = ["unauthorized", "authorized", "started", "ineligible", "approved", "rejected"];

/**
 * Checks only that the field is an array; `T` is the caller's claim about the elements. A missing
 * field is refused like one of another type.
 */
const listOf = <T>(body: Call["body"], name: string): T[] => {
  const list = body[name];
  if (!Array.isArray(list)) throw new BadRequest(`${name} is no list`);
  return list;
};

/** Calls `look` for each token, and leaves out unknown ones. */
const known = <T>(tokens: readonly string[], look: (token: string) => T | undefined): Record<string, T> =>
  Object.fromEntries(
    tokens.flatMap((token) => {
      const found = look(token);
      // Only undefined counts as unknown, so a falsy answer would be kept.
      return found === undefined ? [] : [[token, found]];
    }),
  );

/** `directory` is the network's directory, in which votes are stored. */
export const proposalServer = (directory: string): Routes => {
  // Created at the first request, because the chain and the network's name only come with a call.
  // Later requests share this object and so the ballots it holds in memory.
  let proposals: Proposals | undefined;
  const of = (network: Network): Proposals => {
    proposals ??= new Proposals(network.chain, join(directory, network.name, "ballots.json"));
    return proposals;
  };
  return {
    "POST /api/ticketvote/v1/inventory": ({ network }) => ({
      vetted: Object.fromEntries(STAGES.map((stage) => [stage, of(network).tokens(stage)])),
    }),
    "POST /api/records/v1/records": ({ network, body }) => {
      const requests = listOf<{ token: string; filenames?: string[] }>(body, "requests");
      // A token that is requested twice is answered once, with the file names of its last request.
      // Without file names the list is empty, which selects no files, whereas the details route
      // passes undefined and gets them all.
      const wanted = new Map(requests.map(({ token, filenames = [] }) => [token, filenames]));
      return { records: known([...wanted.keys()], (token) => of(network).record(token, wanted.get(token))) };
    },
    "POST /api/records/v1/details": ({ network, body }) => {
      const record = of(network).record(String(body.token));
      // A missing token is looked up as the text "undefined", which matches no proposal and is
      // refused here too.
      if (!record) throw new BadRequest("proposal not found");
      return { record };
    },
    "POST /api/ticketvote/v1/summaries": ({ network, body }) => ({
      summaries: known(listOf<string>(body, "tokens"), (token) => of(network).summary(token)),
    }),
    "POST /api/ticketvote/v1/details": ({ network, body }) => ({
      vote: { eligibletickets: of(network).eligibleTickets(String(body.token)) },
    }),
    "POST /api/ticketvote/v1/results": ({ network, body }) => ({ votes: of(network).results(String(body.token)) }),
    "POST /api/ticketvote/v1/castballot": ({ network, body }) => ({
      receipts: listOf<BallotVote>(body, "votes").map((vote) => ({
        ticket: vote.ticket,
        errorcontext: of(network).cast(vote) ?? "",
      })),
    }),
  };
};
