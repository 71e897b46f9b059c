/** The simulated exchange's page. It only offers to sell, since the wallet has no other coin. */
import { type FormEvent, useCallback, useEffect, useState } from "react";
import { createRoot } from "react-dom/client";
import type { TradingState } from "../tradingPage.ts";
import "./page.css";

/**
 * Atoms in one coin; the server counts in atoms, the form and the texts in coins.
 */
const ATOMS = 1e8;
const REFRESH_MS = 3000;

/** Undefined when nobody is logged in. */
const post = async <T,>(name: string, params: object = {}): Promise<T | undefined> => {
  const response = await fetch(`/${name}`, { method: "POST", body: JSON.stringify(params) });
  if (response.status === 401) return undefined;
  const text = await response.text();
  // An empty body counts as an empty object, so undefined is left to mean that nobody is logged
  // in.
  const answer = text ? JSON.parse(text) : {};
  // A failed function sends its reason as `error`; a bare 403 or 404 has no body and gets the
  // general text.
  if (!response.ok) throw new Error(answer.error ?? `The exchange answers ${response.status}`);
  return answer;
};

/**
 * One atom is the eighth decimal place, and the default of three places would hide small amounts:
 * 150000001 atoms give "1.50000001 TAV".
 */
const coins = (atoms: number) => `${(atoms / ATOMS).toLocaleString("en", { maximumFractionDigits: 8 })} TAV`;

/**
 * The promise does not reject, because `Page` shows failures itself; that is why the callers can
 * drop it with `void`.
 */
type Run = (name: string, params?: object) => Promise<void>;

/**
 * Without `preventDefault` the browser would load a new page. The fields are read at once, since
 * `currentTarget` is only set while the event is being handled.
 */
const submit = (send: (fields: FormData) => Promise<void>) => (event: FormEvent<HTMLFormElement>) => {
  event.preventDefault();
  void send(new FormData(event.currentTarget));
};

const Login = ({ run }: { run: Run }) => (
  <section>
    <form className="fields" onSubmit={submit((fields) => run("login", { pass: fields.get("pass") }))}>
      <label>
        DEX password
        {/* biome-ignore lint/a11y/noAutofocus: there is nothing else to do here */}
        <input name="pass" type="password" required autoFocus />
      </label>
      <button type="submit">Log in</button>
    </form>
  </section>
);

/**
 * Shows the orders even if the balance can't be read, so they can still be cancelled. The amount
 * is rounded because the server accepts whole atoms only: 0.29 times 1e8 gives 28999999.999999996,
 * which becomes 29000000.
 */
const Trading = ({ state, run }: { state: TradingState; run: Run }) => (
  <>
    <section>
      <h2>Account {state.account}</h2>
      {state.funds ? (
        <p>
          Balance {coins(state.funds.balance)}, available {coins(state.funds.available)}
        </p>
      ) : (
        <p role="alert">The wallet can't be used: {state.problem}</p>
      )}
    </section>
    <section>
      <h2>Sell</h2>
      <form
        className="fields"
        onSubmit={submit((fields) =>
          run("order", {
            atoms: Math.round(Number(fields.get("amount")) * ATOMS),
            rate: Number(fields.get("rate")),
          }),
        )}
      >
        <label>
          Amount (TAV)
          <input name="amount" type="number" min="0" step="any" required />
        </label>
        <label>
          Rate (BTC per TAV)
          <input name="rate" type="number" min="0" step="any" required />
        </label>
        <button type="submit">Place order</button>
      </form>
    </section>
    <section>
      <h2>Open orders</h2>
      {state.orders.length === 0 ? (
        <p>There are no open orders.</p>
      ) : (
        <table>
          <tbody>
            {state.orders.map(({ id, atoms, rate }) => (
              <tr key={id}>
                <td>Sell {coins(atoms)}</td>
                <td>{rate} BTC each</td>
                <td>
                  <button type="button" onClick={() => void run("cancel", { id })}>
                    Cancel
                  </button>
                </td>
              </tr>
            ))}
          </tbody>
        </table>
      )}
    </section>
  </>
);

const Page = () => {
  const [state, setState] = useState<TradingState>();
  // Tells "not asked yet" from "logged out", since `state` is undefined in both cases; without it
  // the login form would flash up at each page load.
  const [isLoaded, setLoaded] = useState(false);
  const [problem, setProblem] = useState("");

  // A 401 sets `state` to undefined, which brings back the login form, while a failed request
  // keeps the last state on the screen. The empty dependency list keeps the function the same
  // between renders, so the effect below starts one timer instead of a new one per render.
  const refresh = useCallback(async () => {
    try {
      setState(await post<TradingState>("state"));
    } catch {
      // the exchange may be stopping; the next poll shows it
    }
    setLoaded(true);
  }, []);
  useEffect(() => {
    void refresh();
    const timer = setInterval(refresh, REFRESH_MS);
    return () => clearInterval(timer);
  }, [refresh]);

  // A message stays until a later action succeeds; the polls don't clear it. The state is read
  // again after a failure too. If the session has ended, `post` returns undefined without an
  // error, and this refresh then shows the login form.
  const run: Run = async (name, params) => {
    try {
      await post(name, params);
      setProblem("");
    } catch (error) {
      setProblem((error as Error).message);
    }
    await refresh();
  };

  return (
    <main>
      <header>
        <h1>Exchange</h1>
        {state && (
          <button type="button" onClick={() => void run("logout")}>
            Log out
          </button>
        )}
      </header>
      {problem && <p role="alert">{problem}</p>}
      {isLoaded && (state ? <Trading state={state} run={run} /> : <Login run={run} />)}
    </main>
  );
};

createRoot(document.getElementById("root") as HTMLElement).render(<Page />);
