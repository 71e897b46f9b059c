/** The self-signed certificates of the local network's servers. */
import "reflect-metadata";
import { existsSync, mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { dirname } from "node:path";
import { BasicConstraintsExtension, SubjectAlternativeNameExtension, X509CertificateGenerator } from "@peculiar/x509";

export type Identity = { certificate: string; key: string };

const ALGORITHM = { name: "ECDSA", namedCurve: "P-256", hash: "SHA-256" };
const YEAR_MS = 365 * 24 * 3600 * 1000;

/** A P-256 key with its certificate, both as PEM. The certificate is self-signed and valid for this machine. */
export const selfSigned = async (commonName: string): Promise<Identity> => {
  const keys = await crypto.subtle.generateKey(ALGORITHM, true, ["sign", "verify"]);
  const certificate = await X509CertificateGenerator.createSelfSigned({
    name: `CN=${commonName}`,
    keys,
    signingAlgorithm: ALGORITHM,
    // valid from earlier on, so that a slightly wrong clock does not reject it
    notBefore: new Date(Date.now() - 24 * 3600 * 1000),
    notAfter: new Date(Date.now() + 10 * YEAR_MS),
    extensions: [
      new BasicConstraintsExtension(true, undefined, true),
      new SubjectAlternativeNameExtension([
        { type: "ip", value: "127.0.0.1" },
        { type: "ip", value: "::1" },
        { type: "dns", value: "localhost" },
      ]),
    ],
  });
  const der = Buffer.from(await crypto.subtle.exportKey("pkcs8", keys.privateKey));
  const lines = der.toString("base64").match(/.{1,64}/g) ?? [];
  return {
    certificate: `${certificate.toString("pem")}\n`,
    key: ["-----BEGIN PRIVATE KEY-----", ...lines, "-----END PRIVATE KEY-----", ""].join("\n"),
  };
};

/** Reads a program's certificate and key from these files; creates them when one is missing. */
export const keptIdentity = async (
  commonName: string,
  files: { certificate: string; key: string },
): Promise<Identity> => {
  const { certificate, key } = files;
  if (!existsSync(certificate) || !existsSync(key)) {
    const made = await selfSigned(commonName);
    for (const file of [certificate, key]) mkdirSync(dirname(file), { recursive: true });
    writeFileSync(key, made.key, { mode: 0o600 });
    writeFileSync(certificate, made.certificate);
  }
  return { certificate: readFileSync(certificate, "utf8"), key: readFileSync(key, "utf8") };
};
