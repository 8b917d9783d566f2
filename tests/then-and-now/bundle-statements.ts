import { join } from "node:path";
import { build, type Plugin } from "esbuild";

/** What a page only shows: pictures, styles, fonts and workers. */
const assets: Plugin = {
  name: "assets",
  setup(building) {
    const filter = /\.(css|svg|png|woff2)$|\?(url|raw|worker)$/;
    building.onResolve({ filter }, ({ path }) => ({ path, namespace: "asset" }));
    building.onLoad({ filter: /.*/, namespace: "asset" }, () => ({
      contents: "export default new Proxy({}, { get: (_, name) => String(name) })",
    }));
  },
};

/** Makes one module of `statements.ts` and all that it uses of the project in this folder. */
export async function bundleStatements(root: string, outfile: string): Promise<void> {
  await build({
    entryPoints: [join(root, "tests/then-and-now/statements.ts")],
    outfile,
    bundle: true,
    platform: "node",
    format: "esm",
    jsx: "automatic",
    plugins: [assets],
    logLevel: "error",
    define: { "import.meta.env": "{}", "import.meta.hot": "undefined" },
    banner: {
      js: 'import { createRequire } from "node:module"; const require = createRequire(import.meta.url);',
    },
  });
}
