/** Connections to the services of the Lightning daemon. */
import { readFile } from "node:fs/promises";
import type { DescService } from "@bufbuild/protobuf";
import type { ClientKey } from "#app/constants/records.ts";
import { connect } from "./grpcClient.ts";

/**
 * The last try throws instead of pausing, so 30 tries wait 29 times, about 29 seconds for each
 * file.
 */
const FILE_TRIES = 30;
const PAUSE_MS = 1000;

const pause = () => new Promise((resolve) => setTimeout(resolve, PAUSE_MS));

const describeFailure = (path: string, error: NodeJS.ErrnoException) => {
  if (error.code === "ENOENT") return `file ${path} does not exist`;
  if (error.code === "EACCES") return `file ${path} cannot be opened`;
  return `error accessing file ${path}: ${error}`;
};

/** A daemon that has just started writes its certificate and its macaroon with a delay. */
const readWhenThere = async (path: string): Promise<Buffer> => {
  // The loop has no end condition: it is left by the return or by the throw at the last try.
  for (let attempt = 1; ; attempt++) {
    try {
      return await readFile(path);
    } catch (error) {
      // Every kind of error is retried, not only a missing file, and just the last one is
      // reported.
      if (attempt === FILE_TRIES) throw new Error(describeFailure(path, error as NodeJS.ErrnoException));
      await pause();
    }
  }
};

export const getServiceClient =
  (service: DescService) =>
  async (port: string | number, certPath: string, macaroonPath?: string | null): Promise<ClientKey> => {
    const ca = await readWhenThere(certPath);
    // The macaroon travels as hexadecimal text in the metadata of each call. With a null or empty
    // path, none is sent.
    const macaroon = macaroonPath ? { macaroon: (await readWhenThere(macaroonPath)).toString("hex") } : undefined;
    return connect(service.typeName, port, { ca }, macaroon);
  };
