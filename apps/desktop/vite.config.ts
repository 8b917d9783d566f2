import { relative } from "node:path";
import { defineConfig, type Plugin } from "vite";

const outDir = `${import.meta.dirname}/dist`;

/**
 * The host reads some of its own source files while it runs, those for its pages. From within the
 * bundle they must be looked for where they stand.
 */
function keepSourceAddresses(): Plugin {
  return {
    name: "keep-source-addresses",
    transform(code, id) {
      if (!id.includes("/desktop-host/") || !code.includes("import.meta.url")) return;
      const address = `new URL(${JSON.stringify(relative(outDir, id))}, import.meta.url).href`;
      return { code: code.replaceAll("import.meta.url", address), map: null };
    },
  };
}

/** The shell is one program for Node; the script for its pages stands beside it. */
export default defineConfig({
  root: import.meta.dirname,
  plugins: [keepSourceAddresses()],
  define: { "process.env.SIEVELAB_EDITION": JSON.stringify(process.env.SIEVELAB_EDITION ?? "") },
  ssr: { noExternal: true, external: ["esbuild"] },
  build: {
    ssr: true,
    target: "node20",
    outDir,
    emptyOutDir: true,
    sourcemap: true,
    rollupOptions: {
      input: { main: "src/main.ts", preload: "src/preload/preload.ts" },
      output: { entryFileNames: "[name].js" },
    },
  },
});
