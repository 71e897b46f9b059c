// Generates TypeScript in proto/gen/ from the schemas in proto/. Does nothing when no schema has changed, so every
// build, test run and start may call it.
import { execFile } from "node:child_process";
import { createHash } from "node:crypto";
import { mkdir, readdir, readFile, rename, rm, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { promisify } from "node:util";

const root = fileURLToPath(new URL("..", import.meta.url));
const proto = join(root, "proto");
const generated = join(proto, "gen");
const stamp = join(generated, ".made-from");

const plugin = {
  local: ["node", join(root, "node_modules/@bufbuild/protoc-gen-es/bin/protoc-gen-es")],
  opt: ["target=ts", "import_extension=ts", "erasable_syntax=true"],
};

const fingerprint = async () => {
  const names = (await readdir(proto)).filter((name) => name.endsWith(".proto")).sort();
  const hash = createHash("sha256").update(JSON.stringify(plugin.opt));
  for (const name of names) hash.update(name).update(await readFile(join(proto, name)));
  hash.update(await readFile(join(root, "node_modules/@bufbuild/protoc-gen-es/package.json")));
  return hash.digest("hex");
};

export const generate = async () => {
  const wanted = await fingerprint();
  if ((await readFile(stamp, "utf8").catch(() => "")) === wanted) return false;
  // generated in another folder and moved file by file, with the stamp last, because other processes may be reading the
  // old files
  const fresh = `${generated}.${process.pid}`;
  const template = { version: "v2", plugins: [{ ...plugin, out: fresh }] };
  try {
    await promisify(execFile)(
      process.execPath,
      [join(root, "node_modules/@bufbuild/buf/bin/buf"), "generate", proto, "--template", JSON.stringify(template)],
      { cwd: root },
    );
    const names = await readdir(fresh);
    await mkdir(generated, { recursive: true });
    for (const name of names) await rename(join(fresh, name), join(generated, name));
    await writeFile(stamp, wanted);
    const outdated = (await readdir(generated)).filter((name) => name.endsWith("_pb.ts") && !names.includes(name));
    for (const name of outdated) await rm(join(generated, name), { force: true });
  } finally {
    await rm(fresh, { recursive: true, force: true });
  }
  return true;
};

if (process.argv[1] === fileURLToPath(import.meta.url)) await generate();
