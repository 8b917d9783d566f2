// @ts-check
// `npm run dev`: opens the window and builds the pages anew whenever one of their files changes.
// Ctrl+R in the window shows the new build.
import { spawn } from "node:child_process";
import { join } from "node:path";
import { root } from "./run-step.mjs";
import { setUp } from "./set-up.mjs";

if (!(await setUp())) process.exit(1);

// Without npx, which would end alone and leave the build running.
const vite = join(root, "node_modules/vite/bin/vite.js");
const pages = spawn(
  process.execPath,
  [vite, "build", "apps/web", "--watch", "--bypass-lock", "--logLevel", "error"],
  { cwd: root, stdio: "inherit" },
);
const program = spawn(process.execPath, ["--enable-source-maps", "apps/desktop/dist/main.js"], {
  cwd: root,
  stdio: "inherit",
});
program.on("close", (code) => {
  pages.kill();
  process.exit(code ?? 1);
});
