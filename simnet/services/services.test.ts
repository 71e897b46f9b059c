/*
 * Tests the simulated services from outside, through HTTPS requests to the ports they really
 * listen on. Before each test, a network in a new temporary directory is joined for control and
 * its services are started; the variables below hold both for the test and for the cleanup. The
 * tests advance the chain by mining through the control connection, and compare what the services
 * answer before and after.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { request } from "node:https";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { json } from "node:stream/consumers";
import { afterEach, beforeEach, expect, it } from "vitest";
import type { Control } from "#simnet/control/client.ts";
import { controlNetwork } from "#simnet/control/client.ts";
import { address, buyTicket, sign } from "#test/simnet/ticketOwner.ts";
import type { RunningServices } from "./services.ts";
import { startServices } from "./services.ts";

let directory: string;
let control: Control;
let services: RunningServices;

beforeEach(async () => {
  // The stored ports, certificate and ballots live in this directory, so no test sees those of
  // another.
  directory = mkdtempSync(join(tmpdir(), "simnet-services-"));
  control = await controlNetwork({ directory });
  await control.change({ blockSeconds: 0, voting: false });
  services = await startServices(directory);
});

afterEach(() => {
  services.stop();
  control.leave();
  // Comes last, after the programs that use the directory have been told to leave. Without
  // `force`, a missing directory would be an error.
  rmSync(directory, { recursive: true });
});

type Answer = { status: number; body: unknown };

/** Posts the body unchanged; without one, sends a GET request. */
const ask = (url: string, body?: string, headers = {}): Promise<Answer> =>
  new Promise((resolve, reject) => {
    const method = body === undefined ? "GET" : "POST";
    // The certificate is self-signed, so it must be named as an authority. Without an agent each
    // request opens its own connection, and none is reused after the serving program has changed.
    const call = request(url, { method, headers, ca: services.certificate, agent: false }, async (response) =>
      resolve({ status: response.statusCode ?? 0, body: await json(response) }),
    );
    call.on("error", reject).end(body);
  });

it("reports a ticket's status only to its owner, and only at the ticket's VSP", async () => {
  const ticket = await buyTicket(control);
  const host = `https://${services.vsps.good}`;
  // The ticket's own hash stands in for the fee's, since the VSP only looks up that transaction's
  // height to count confirmations.
  await control.network.ask("putVspTicket", {
    ticket,
    host,
    votingAddress: address,
    commitmentAddress: address,
    feeAtoms: 1,
    feeHash: ticket,
    feeStatus: "paid",
    voteBits: 1,
  });
  // The server checks the signature against the body as received, so the very same string has to
  // be signed and sent.
  const text = JSON.stringify({ tickethash: ticket });
  const signedBy = (key?: Uint8Array) => ({ "VSP-Client-Signature": sign(text, key).toString("base64") });
  const path = "/api/v3/ticketstatus";
  const askFor = async (origin: string, key?: Uint8Array) => (await ask(origin + path, text, signedBy(key))).body;

  expect(await askFor(host)).toMatchObject({ feetxstatus: "broadcast", feetxhash: ticket });
  // The sixth confirmation is enough: a fee mined in the first of these blocks has tip - height +
  // 1 = 6.
  await control.mine(6);
  expect(await askFor(host)).toMatchObject({ feetxstatus: "confirmed" });
  expect(await askFor(host, new Uint8Array(32).fill(2))).toMatchObject({ message: "bad client signature" });
  // The ticket is registered with the other host, which is compared before the signature is looked
  // at.
  expect(await askFor(`https://${services.vsps.outdated}`)).toMatchObject({ message: "unknown ticket" });
});

it("counts one vote of each eligible ticket on a proposal, until the vote is over", async () => {
  const server = services.environment.QUELMONT_CIVARA_URL_TESTNET;
  const post = async (path: string, body: object) => (await ask(server + path, JSON.stringify(body))).body;
  const inventory = async () => {
    const { vetted } = (await post("/ticketvote/v1/inventory", {})) as { vetted: Record<string, string[]> };
    return vetted;
  };
  const ticket = await buyTicket(control);
  // Only a ticket mined before the vote's first block is eligible, so this must happen while the
  // proposal is still authorized.
  await control.mine();
  const [token] = (await inventory()).authorized;
  // The inventory lags by one block, so the vote is already in its second block when this loop
  // ends.
  while (!(await inventory()).started.includes(token)) await control.mine();

  const votes = async () => {
    const { summaries } = (await post("/ticketvote/v1/summaries", { tokens: [token] })) as {
      summaries: Record<string, { status: number; results: { id: string; votes: number }[] }>;
    };
    return summaries[token];
  };
  // `signed` can differ from the vote's own fields, to produce a signature that belongs to another
  // vote.
  const cast = async (votebit: string, signed = token + ticket + votebit) => {
    const signature = sign(signed).toString("hex");
    const answer = await post("/ticketvote/v1/castballot", { votes: [{ token, ticket, votebit, signature }] });
    return (answer as { receipts: { errorcontext: string }[] }).receipts[0].errorcontext;
  };
  const before = await votes();
  expect(await cast("2", `${token}${ticket}1`)).toBe("signature is invalid");
  expect(await cast("4")).toBe("vote bit is invalid");
  expect(await cast("2")).toBe("");
  expect(await cast("1")).toBe("ticket has already voted");
  // The other voters' votes depend on the height alone, and no block is mined in between, so the
  // difference is exactly this vote. Index 1 is "yes".
  expect((await votes()).results[1].votes).toBe(before.results[1].votes + 1);
  expect(await post("/ticketvote/v1/results", { token })).toMatchObject({
    votes: expect.arrayContaining([{ ticket, votebit: "2" }]),
  });

  // A vote lasts 64 blocks, so it is over now, with status 5 for approved or 6 for rejected.
  await control.mine(64);
  expect((await votes()).status).toBeGreaterThan(4);
  expect(await cast("1")).toBe("vote is not active");
});

it("lists a proposal for one more block in its previous stage", async () => {
  const server = services.environment.QUELMONT_CIVARA_URL_TESTNET;
  const post = async (path: string, body: object) => (await ask(server + path, JSON.stringify(body))).body;
  /** The progress of the vote, according to its summary, on the newest proposal that is listed as authorized. */
  const statusOfAuthorized = async () => {
    const { vetted } = (await post("/ticketvote/v1/inventory", {})) as { vetted: Record<string, string[]> };
    const tokens = vetted.authorized.slice(0, 1);
    const { summaries } = (await post("/ticketvote/v1/summaries", { tokens })) as {
      summaries: Record<string, { status: number }>;
    };
    return summaries[tokens[0]]?.status;
  };
  // A proposal submitted at block 80 starts its vote at 112. At that height the inventory still
  // calculates with 111 and lists it as authorized, while its summary says started, which is 3.
  // One block in sixteen shows this, so 32 blocks meet it twice.
  const seen = new Set<number | undefined>();
  for (let blocks = 0; blocks < 32; blocks++) {
    seen.add(await statusOfAuthorized());
    await control.mine();
  }
  // An undefined status would fail here too, so an authorized proposal has to be listed at every
  // height visited.
  expect([...seen].sort()).toEqual([2, 3]);
});

it("fails or changes its answer as ordered", async () => {
  const url = services.environment.QUELMONT_DAZORUV_URL_TESTNET;
  await control.refuseNext({ program: "services", instance: "explorer", call: "agendas" }, "too busy", 503);
  expect(await ask(`${url}/agendas`)).toMatchObject({ status: 503 });
  // The order applied to one request only.
  expect(await ask(`${url}/agendas`)).toMatchObject({ status: 200 });
  await control.changeNext({ program: "services", instance: "explorer", call: "balance" }, { balance: 5 });
  // The ordered field replaces the real one, and the rest of the answer stays.
  expect(await ask(`${url}/treasury/balance`)).toMatchObject({ body: { balance: 5, height: expect.any(Number) } });
});

it("is served by the next program when the first one exits, with the same ports and certificate", async () => {
  // Finds the ports in use, connects to the serving program and resolves while it waits for that
  // connection to close.
  const next = await startServices(directory);
  expect(next.environment).toEqual(services.environment);
  const listing = services.environment.QUELMONT_VSP_LISTING_URL;
  const { body } = await ask(listing);
  services.stop();
  // From here on `ask` uses the second program's certificate, and the cleanup stops that program.
  services = next;
  // Requests can fail until the second program has opened the ports, so a failure counts as
  // undefined and is tried again.
  await expect.poll(() => ask(listing).catch(() => undefined)).toEqual({ status: 200, body });
});
