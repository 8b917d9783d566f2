import { execFileSync } from "node:child_process";
import { createPrivateKey, createPublicKey } from "node:crypto";
import {
  cpSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from "node:fs";
import { basename, join } from "node:path";
import { build } from "vite";
import { version } from "../../apps/desktop/package.json";
import { edition } from "../../apps/desktop/src/app/edition.ts";
import { makeOffer } from "../../packages/desktop-host/src/updates/offer.ts";
import { root } from "../run-step.mjs";
import { writePackage } from "./write-package.ts";

/** What the program takes from `node_modules` as it stands: modules for one kind of system. */
const nativeModules = [
  "@appthreat/sqlite3/package.json",
  "@appthreat/sqlite3/lib",
  `@appthreat/sqlite3/prebuilds/linux-${process.arch}`,
  "node-gyp-build",
];

const run = (command: string, parameters: string[], cwd: string) =>
  execFileSync(command, parameters, { cwd, encoding: "utf8" }).trim();

/**
 * Adds Node as its makers build it, which asks little of a system, and gives its licence. The one that
 * runs here may be a distribution's, which needs the libraries of that.
 */
function addNode(folder: string): string {
  const name = `node-linux-${process.arch}@${process.versions.node}`;
  const archive = run("npm", ["pack", "--silent", "--prefer-offline", name], folder);
  run(
    "tar",
    ["-xzf", archive, "--strip-components=1", "package/bin/node", "package/LICENSE"],
    folder,
  );
  rmSync(join(folder, archive));
  renameSync(join(folder, "bin/node"), join(folder, "node"));
  rmSync(join(folder, "bin"), { recursive: true });
  return readFileSync(join(folder, "LICENSE"), "utf8");
}

function addNotice(folder: string, name: string, licence: string): void {
  const file = join(folder, "apps/web/dist/static/third-party-notices.json");
  const gathered = JSON.parse(readFileSync(file, "utf8"));
  gathered.notices[name] = licence;
  writeFileSync(file, JSON.stringify(gathered));
}

/** Gathers in a folder what runs without this repository. */
async function gatherProgram(folder: string): Promise<void> {
  const copy = (path: string) =>
    cpSync(join(root, path), join(folder, path), {
      recursive: true,
      filter: (file) => !file.endsWith(".map"),
    });
  for (const path of nativeModules) copy(join("node_modules", path));
  copy("apps/web/dist");
  copy("apps/desktop/package.json");
  // Built anew, since the build puts the package's own settings in.
  await build({
    configFile: join(root, "apps/desktop/vite.config.ts"),
    build: { outDir: join(folder, "apps/desktop/dist"), sourcemap: false },
    logLevel: "error",
  });
  addNotice(folder, `Node.js@${process.versions.node}`, addNode(folder));
}

/**
 * Puts the built program, Node and all else that it needs into one file that starts it. The environment
 * can set what `apps/desktop/src/app/build-settings.ts` names. For a program that renews itself it sets
 * SIEVELAB_UPDATE_FEED, and the file of a private key (`openssl genpkey -algorithm ed25519`) as
 * SIEVELAB_SIGNING_KEY: what the feed is to answer is then written beside the program.
 */
async function makePackage(file: string): Promise<void> {
  const keyFile = process.env.SIEVELAB_SIGNING_KEY;
  const key = keyFile ? createPrivateKey(readFileSync(keyFile)) : null;
  if (key) {
    const publicKey = createPublicKey(key).export({ format: "der", type: "spki" });
    process.env.SIEVELAB_UPDATE_KEY = publicKey.toString("base64");
  }
  mkdirSync(join(root, ".cache"), { recursive: true });
  const folder = mkdtempSync(join(root, ".cache/package-"));
  try {
    await gatherProgram(folder);
    writePackage(edition.product.name, folder, file);
  } finally {
    rmSync(folder, { recursive: true, force: true });
  }
  if (!key) return;
  const offer = makeOffer(version, encodeURIComponent(basename(file)), readFileSync(file), key);
  writeFileSync(`${file}.json`, `${JSON.stringify(offer, null, 2)}\n`);
}

const [file] = process.argv.slice(2);
if (file) await makePackage(file);
