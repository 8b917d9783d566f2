import { join } from "node:path";
import { defineConfig, type Plugin } from "vite";
// By its path: Node, which reads this file, cannot load the sources of a package.
import { buildPageFiles } from "../../packages/desktop-host/src/chromium/build-page-files.ts";
import { addJudgeEngine, threadPrograms } from "../backend/thread-programs.ts";

/** Puts the host's own pages beside the program, with the shell's bridge inside. */
function addHostPages(): Plugin {
  return {
    name: "add-host-pages",
    async writeBundle({ dir = "" }) {
      const bridge = join(import.meta.dirname, "src/preload/preload.ts");
      await buildPageFiles(join(dir, "host-pages"), bridge);
    },
  };
}

/** What is decided when a package is built, and cannot be changed by whoever starts it. */
const settings = [
  "SIEVELAB_EDITION",
  "SIEVELAB_UPDATE_FEED",
  "SIEVELAB_UPDATE_KEY",
  "SIEVELAB_CRASH_REPORTS",
];

/** The shell is one program for Node. */
export default defineConfig({
  root: import.meta.dirname,
  plugins: [addHostPages(), addJudgeEngine()],
  define: Object.fromEntries(
    settings.map((name) => [`process.env.${name}`, JSON.stringify(process.env[name] ?? "")]),
  ),
  // The embedded database is a program of its own, which cannot be joined to this one.
  ssr: { noExternal: true, external: ["@appthreat/sqlite3"] },
  build: {
    ssr: true,
    target: "node20",
    outDir: "dist",
    emptyOutDir: true,
    sourcemap: true,
    rollupOptions: {
      input: {
        main: "src/main.ts",
        ...threadPrograms,
      },
      output: { entryFileNames: "[name].js", chunkFileNames: "[name].js" },
    },
  },
});
