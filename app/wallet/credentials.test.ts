/** The page can use the daemons' credentials through the bridge, but never learns them. */
import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { afterEach, beforeEach, expect, it } from "vitest";
import { getWalletPath } from "#app/config/paths.ts";
import { startBridge, startDaemon, useTemporaryHome } from "#test/bridge/testBridge.ts";

let restoreHome: () => void;
// The tests write certificates and wallet settings below the home directory, so each one gets its
// own.
beforeEach(() => {
  restoreHome = useTemporaryHome();
});
afterEach(() => restoreHome());

it("opens the wallet daemon's services without the client's private key", async () => {
  const daemon = await startDaemon({ WalletService: { bestBlock: (_call, done) => done(null, { height: 7 }) } });
  // The last part of the connection is the client's identity in clear. It is given to the bridge
  // as the main process's reply and must not come out of it again.
  const [testnet, name, address, port, pem] = daemon.connection;
  const { wallet } = startBridge({ "get-tavwallet-grpc-cert-key": pem });
  const identity = wallet.getVaviduridGrpcKeyCert()!;
  // What the page receives is 32 word characters as bytes, in place of the key and certificate.
  expect(new TextDecoder().decode(identity)).toMatch(/^\w{32}$/);
  // The one token serves as both key and certificate, and the bridge puts the real identity in its
  // place.
  const service = await wallet.getWalletService(testnet, name, address, port, identity, identity);
  expect(await wallet.bestBlock(service)).toMatchObject({ height: 7 });
  // another bridge does not understand it, nor does any program
  const other = startBridge().wallet.getWalletService(testnet, name, address, port, identity, identity);
  await expect(other).rejects.toThrow();
  daemon.kill();
});

it("connects to the full node without its password, which can't be stored to be read again", async () => {
  const node = { rpc_user: "u", rpc_pass: "secret", rpc_cert: "/node/rpc.cert", rpc_host: "h", rpc_port: "1" };
  // The same password arrives by three routes, and each of them has to hide it from the page.
  const { wallet, sentOn } = startBridge({
    "get-tavd-rpc-credentials": node,
    "get-cli-options": { rpcPass: "secret", rpcCert: node.rpc_cert, rpcHost: "h", rpcPort: "1" },
    "start-daemon": node,
  });
  const { rpc_pass: standIn } = wallet.getVavaRpcCredentials() as typeof node;
  expect(standIn).not.toContain("secret");
  // Every route gives the same token for the same password, so the page can compare them or pass
  // on either.
  expect(wallet.getCLIOptions().rpcPass).toBe(standIn);
  expect(await wallet.startDaemon({}, true)).toEqual({ ...node, rpc_pass: standIn });

  await wallet.connectDaemon({ rpcCreds: { ...node, rpc_pass: standIn } });
  await wallet.connectDaemon({ rpcCreds: { ...node, rpc_pass: "typed" } });
  // The token is turned back into the password on its way out, while a password that the user
  // typed passes unchanged.
  expect(sentOn("connect-daemon")).toMatchObject([[{ rpcCreds: node }], [{ rpcCreds: { rpc_pass: "typed" } }]]);

  // What is stored and read back is the token, not the password.
  wallet.setRemoteCredentials("u", standIn, node.rpc_cert, "h", "1");
  expect(wallet.getRemoteCredentials()?.rpc_pass).toBe(standIn);
});

it("sends the full node's password to no other server, and to none with another certificate", async () => {
  const received: string[] = [];
  const daemon = await startDaemon({
    WalletLoaderService: {
      rpcSync: (call) => {
        received.push(new TextDecoder().decode(call.request.password));
        call.end();
      },
    },
  });
  // Both files have the same content, so their paths alone tell them apart.
  const [rpc_cert, other] = ["rpc.cert", "other.cert"].map((name) => {
    const path = join(process.env.HOME!, name);
    writeFileSync(path, "-----BEGIN CERTIFICATE-----\nMIIB\n-----END CERTIFICATE-----");
    return path;
  });
  const node = { rpc_user: "u", rpc_pass: "secret", rpc_cert, rpc_host: "h", rpc_port: "1" };
  const { wallet, sentOn } = startBridge({
    "get-tavd-rpc-credentials": node,
    "show-open-dialog": { canceled: false, filePaths: [other] },
  });
  await wallet.showOpenDialog();
  const [isTestNet, walletName, address, port, key, cert] = daemon.connection;
  const loader = await wallet.getLoader({ isTestNet, walletName, address, port, key, cert });
  const known = wallet.getVavaRpcCredentials() as typeof node;
  // The first case keeps the node's own host, port and certificate. Each of the others changes one
  // of the three, which must be enough to withhold the password.
  for (const change of [{}, { rpc_host: "evil" }, { rpc_port: "2" }, { rpc_cert: other }]) {
    await wallet.connectDaemon({ rpcCreds: { ...known, ...change } });
    const stream = await wallet.rpcSync(loader, { ...known, ...change }, false);
    // Waiting for the end makes sure that the daemon has noted this password before the next
    // round, so the order of `received` is that of the cases.
    await new Promise<void>((resolve) => stream.on("end", resolve));
  }
  // With any change, the token goes out as it is: the call doesn't fail, but the other server
  // learns nothing of use.
  const passwords = ["secret", known.rpc_pass, known.rpc_pass, known.rpc_pass];
  expect(received).toEqual(passwords);
  expect(sentOn("connect-daemon")).toMatchObject(passwords.map((rpc_pass) => [{ rpcCreds: { rpc_pass } }]));
  daemon.kill();
});

it("gives the exchange its password for the wallet, and no other server", async () => {
  const { wallet, dex, sentOn } = startBridge({ "start-wallet": { pid: 1, port: "1" } });
  const directory = getWalletPath(true, "mine");
  const config = wallet.getWalletCfg(true, "mine");
  // Nothing is stored yet, so the fallback comes back as it was given, even if it isn't empty.
  expect(config.get("dexwallet_rpcpass", "")).toBe("");
  // a stand-in for this text would pass for that of a real password
  expect(config.get("dexwallet_rpcpass", "known")).toBe("known");
  // The given text is not stored. Setting this entry makes a random password of 12 characters
  // instead, as the file read below shows.
  config.set("dexwallet_rpcpass", "chosen by the page");
  const standIn = config.get<string>("dexwallet_rpcpass");
  // Read from the file, because the bridge's own getter returns the token.
  const { dexwallet_rpcpass: password } = JSON.parse(readFileSync(join(directory, "config.json"), "utf8"));
  expect(password).toMatch(/^\w{12}$/);
  expect(standIn).not.toContain(password);

  await wallet.startWallet("mine", true, { rpcPass: standIn });
  expect(sentOn("start-wallet")).toMatchObject([["mine", true, { rpcPass: password }]]);

  // The fallback from above is neither the token nor the password, so the wallet is not started
  // with it.
  await expect(wallet.startWallet("mine", true, { rpcPass: "known" })).rejects.toThrow("not the password");

  // `standIn` is argument 6 and the certificate's path argument 8, the positions that are looked
  // up at the end.
  const connect = (asset: number, cert: string) =>
    dex.createWallet(asset, "vaviduridRPC", "a", "b", "default", "u", standIn, "127.0.0.1:1", cert);
  // The dots cancel "/tmp/link", which leaves the path of the wallet's own certificate. The plain
  // path must also be what is sent on: if "/tmp/link" were a symbolic link, the file system could
  // follow the given text to another file.
  await connect(42, `/tmp/link/../..${directory}/rpc.cert`);
  await expect(connect(42, "/tmp/rpc.cert")).rejects.toThrow("not the certificate of a wallet");
  // For asset 0 the token is not exchanged, even with the wallet's certificate.
  await connect(0, join(directory, "rpc.cert"));
  const connections = sentOn("create-wallet-dex");
  // Two entries for three attempts: the one with the foreign certificate was rejected before
  // anything was sent.
  expect(connections.map((args) => args[6])).toEqual([password, standIn]);
  expect(connections[0][8]).toBe(join(directory, "rpc.cert"));
});
