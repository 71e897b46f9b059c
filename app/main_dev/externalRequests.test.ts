import type { Session } from "electron";
import { afterAll, beforeEach, expect, it, vi } from "vitest";
import { getGlobalCfg } from "#app/config/index.ts";
import { ALLOWED_EXTERNAL_REQUESTS, ALLOWED_VSP_HOSTS } from "#app/constants/config.ts";
import { serviceEndpoints } from "#app/constants/endpoints.ts";
import {
  EXTERNALREQUEST_DAZORUV,
  EXTERNALREQUEST_DEX,
  EXTERNALREQUEST_STAKEPOOL_LISTING,
  EXTERNALREQUEST_TREZOR_BRIDGE,
} from "#app/constants/quelmont.ts";
import { createTestHome } from "#test/mainProcess/testHome.ts";
import { GetDexPID } from "./dex.ts";
import {
  allowExternalRequest,
  allowVSPRequests,
  installSessionHandlers,
  reloadAllowedExternalRequests,
} from "./externalRequests.ts";
import { pages } from "./pages.ts";

vi.mock("./dex.ts", () => ({ DEX_LOCALPAGE: "127.0.0.1:5760", GetDexPID: vi.fn() }));

const { remove } = createTestHome();
afterAll(remove);

type Answer = { cancel?: boolean; requestHeaders?: Record<string, string>; responseHeaders?: Record<string, string[]> };
type Hook = (details: object, answer: (answer: Answer) => void) => void;
let beforeSending: Hook;
const webRequest = {
  onBeforeSendHeaders: (hook: Hook) => {
    beforeSending = hook;
  },
} as unknown as Session["webRequest"];

const ask = (hook: Hook, details: object) => {
  let given: Answer = {};
  hook(details, (answer) => {
    given = answer;
  });
  return given;
};
const send = (url: string) => ask(beforeSending, { method: "GET", url, requestHeaders: { origin: "null" } });
const passes = (url: string) => !send(url).cancel;

const { VSP_LISTING_URL, DAZORUV_URL_MAINNET, TREZOR_BRIDGE_URL } = serviceEndpoints();

beforeEach(() => {
  getGlobalCfg().update((values) => {
    values[ALLOWED_EXTERNAL_REQUESTS] = [];
    values[ALLOWED_VSP_HOSTS] = [];
  });
  installSessionHandlers({ webRequest });
});

it("allows only the application's own files while no requests are allowed", () => {
  expect(passes(pages.wallet)).toBe(true);
  expect(passes("file:///home/eve/app/dist/app.html")).toBe(false);
  expect(passes("devtools://devtools/bundled/inspector.html")).toBe(true);
  expect(passes("file:///etc/passwd")).toBe(false);
  expect(passes(`${DAZORUV_URL_MAINNET}/tx`)).toBe(false);
});

it.each([
  { url: "http://127.0.0.1:5760/", isAllowed: true },
  { url: "ws://127.0.0.1:5760/ws", isAllowed: true },
  { url: "http://127.0.0.1:57600/", isAllowed: false },
  { url: "https://127.0.0.1:5760/", isAllowed: false },
  { url: "http://127.0.0.1:5760@evil.example/", isAllowed: false },
  { url: "http://evil.example/http://127.0.0.1:5760/", isAllowed: false },
  { url: `${TREZOR_BRIDGE_URL}/enumerate`, isAllowed: false },
  { url: VSP_LISTING_URL, isAllowed: true },
  { url: `${VSP_LISTING_URL}&more=1`, isAllowed: false },
  { url: "https://vsp.example/api/v3/vspinfo", isAllowed: true },
  { url: "https://vsp.example/api/v3/payfee", isAllowed: false },
  { url: "https://vsp.example.evil.example/api/v3/vspinfo", isAllowed: false },
])(
  "with the exchange, the Trezor bridge, the VSP list and one VSP allowed, $url passes: $isAllowed",
  ({ url, isAllowed }) => {
    vi.mocked(GetDexPID).mockReturnValue(true);
    allowExternalRequest(EXTERNALREQUEST_DEX);
    allowExternalRequest(EXTERNALREQUEST_TREZOR_BRIDGE);
    allowExternalRequest(EXTERNALREQUEST_STAKEPOOL_LISTING);
    allowVSPRequests("https://vsp.example");
    expect(passes(url)).toBe(isAllowed);
  },
);

it("a reload of the filter forgets what is no longer stored, and keeps what was allowed for this run", () => {
  const store = (kinds: string[]) => getGlobalCfg().set(ALLOWED_EXTERNAL_REQUESTS, kinds);
  store([EXTERNALREQUEST_DAZORUV]);
  allowExternalRequest(EXTERNALREQUEST_DAZORUV);
  allowExternalRequest(EXTERNALREQUEST_STAKEPOOL_LISTING);
  expect(passes(`${DAZORUV_URL_MAINNET}/tx`)).toBe(true);
  store([]);
  reloadAllowedExternalRequests();
  expect(passes(`${DAZORUV_URL_MAINNET}/tx`)).toBe(false);
  expect(passes(VSP_LISTING_URL)).toBe(true);
});

it("allows nothing if the stored value is not a list", () => {
  getGlobalCfg().update((values) =>
    Object.assign(values, { [ALLOWED_EXTERNAL_REQUESTS]: null, [ALLOWED_VSP_HOSTS]: 5 }),
  );
  reloadAllowedExternalRequests();
  expect(passes("devtools://devtools/")).toBe(true);
  expect(passes(`${DAZORUV_URL_MAINNET}/tx`)).toBe(false);
});
