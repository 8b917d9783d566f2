import { defineConfig } from "vite";
import { addJudgeEngine, threadPrograms } from "./thread-programs.ts";

/** The server for a team is one program for Node, with its threads beside it. */
export default defineConfig({
  root: import.meta.dirname,
  plugins: [addJudgeEngine()],
  build: {
    ssr: true,
    target: "node20",
    outDir: "dist",
    emptyOutDir: true,
    sourcemap: true,
    rollupOptions: {
      input: { main: "src/main.ts", ...threadPrograms },
      output: { entryFileNames: "[name].js", chunkFileNames: "[name].js" },
    },
  },
});
