/**
 * Imported first by every command of the project: nobody else may change what it installs and builds, and others run. In another
 * user's folder, Node obeys his `package.json`, and the linker takes his libraries.
 */
import { dirname } from "node:path";
import { fileURLToPath } from "node:url";

process.umask(process.umask() | 0o022);
process.chdir(dirname(dirname(fileURLToPath(import.meta.url))));
