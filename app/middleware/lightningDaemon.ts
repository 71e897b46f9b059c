/** Connections to the services of the Lightning daemon. */
import { readFile } from "node:fs/promises";
import { credentials, Metadata } from "@grpc/grpc-js";
import type { ClientKey } from "#app/constants/records.ts";
import { connect, tlsCredentials } from "./grpcClient.ts";

const FILE_TRIES = 30;
const PAUSE_MS = 1000;

const pause = () => new Promise((resolve) => setTimeout(resolve, PAUSE_MS));

const describeFailure = (path: string, error: NodeJS.ErrnoException) => {
  if (error.code === "ENOENT") return `file ${path} does not exist`;
  if (error.code === "EACCES") return `file ${path} cannot be opened`;
  return `error accessing file ${path}: ${error}`;
};

/** A daemon that just started writes its certificate and its macaroon late. */
const readWhenThere = async (path: string): Promise<Buffer> => {
  for (let attempt = 1; ; attempt++) {
    try {
      return await readFile(path);
    } catch (error) {
      if (attempt === FILE_TRIES) throw new Error(describeFailure(path, error as NodeJS.ErrnoException));
      await pause();
    }
  }
};

/** Every call of the client carries the macaroon, streams included. */
const macaroonCredentials = (macaroon: Buffer) =>
  credentials.createFromMetadataGenerator((_options, done) => {
    const metadata = new Metadata();
    metadata.set("macaroon", macaroon.toString("hex"));
    done(null, metadata);
  });

/** `service` is the full name, as in the daemon's schema. */
export const getServiceClient =
  (service: string) =>
  async (
    address: string,
    port: string | number,
    certPath: string,
    macaroonPath?: string | null,
  ): Promise<ClientKey> => {
    const tls = tlsCredentials({ ca: await readWhenThere(certPath) });
    const channel = macaroonPath
      ? credentials.combineChannelCredentials(tls, macaroonCredentials(await readWhenThere(macaroonPath)))
      : tls;
    return connect(service, `${address}:${port}`, channel);
  };
