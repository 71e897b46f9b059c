// @vitest-environment happy-dom
import { cleanup, screen } from "@testing-library/react";
import { IntlProvider } from "react-intl";
import { afterEach, expect, it, vi } from "vitest";
import type { SendOutputRowProps } from "#app/components/shared/SendTransaction/index.ts";
import { drawPage } from "#test/page/draw.tsx";
import { SendOutputRow } from "./SendOutputRow.tsx";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

afterEach(cleanup);

it.each([
  { amount: null, share: "0%" },
  { amount: 14, share: "1,40%" },
  { amount: 1000, share: "100,00%" },
  { amount: 1001, share: ">100%" },
  { amount: 14, isSendAll: true, share: "100%" },
])("in German, $amount of 1000 atoms are $share of the balance", ({ share, ...changes }) => {
  // Holds only a part of the props, hence the cast through unknown below.
  const row = { index: 0, outputs: [], error: {}, destination: "", account: { spendable: 1000 }, ...changes };
  drawPage(
    <IntlProvider locale="de" onError={() => {}}>
      <SendOutputRow {...(row as unknown as SendOutputRowProps)} />
    </IntlProvider>,
  );
  expect(screen.getByText(/of Account Balance/).textContent).toBe(`${share} of Account Balance`);
});
