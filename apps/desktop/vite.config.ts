import { defineConfig } from "vite";

/** The shell is one program for Node; the script for its pages stands beside it. */
export default defineConfig({
  root: import.meta.dirname,
  define: { "process.env.SIEVELAB_EDITION": JSON.stringify(process.env.SIEVELAB_EDITION ?? "") },
  ssr: { noExternal: true },
  build: {
    ssr: true,
    target: "node20",
    outDir: "dist",
    emptyOutDir: true,
    sourcemap: true,
    rollupOptions: {
      input: { main: "src/main.ts", preload: "src/preload/preload.ts" },
      output: { entryFileNames: "[name].js" },
    },
  },
});
