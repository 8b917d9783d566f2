import { basename } from "node:path";
import react from "@vitejs/plugin-react";
import { defineConfig, type Plugin } from "vite";
import { gatherNotices } from "../../scripts/licences/gather-notices.ts";

/** Lists the files of translated texts for the shell, whose menus speak the pages' language. */
function listCatalogs(): Plugin {
  return {
    name: "list-catalogs",
    generateBundle(_, bundle) {
      const catalogs = Object.values(bundle).flatMap((file) =>
        file.type === "asset"
          ? file.originalFileNames
              .filter((name) => name.includes("translations/catalogs/"))
              .map((name) => [`assets/${basename(name)}?url`, file.fileName])
          : [],
      );
      this.emitFile({
        type: "asset",
        fileName: "static/manifest.json",
        source: JSON.stringify(Object.fromEntries(catalogs), null, 2),
      });
    },
  };
}

/** Marks the style sheets that must hold before a page starts. */
function markStyleSheets(): Plugin {
  const link = '<link rel="stylesheet"';
  return {
    name: "mark-style-sheets",
    transformIndexHtml: {
      order: "post",
      handler: (html) => html.replaceAll(link, `${link} class="sievelab-style"`),
    },
  };
}

/** Puts the licences of everything that is shipped beside the pages, which show them. */
function addLicences(): Plugin {
  return {
    name: "add-licences",
    generateBundle() {
      this.emitFile({
        type: "asset",
        fileName: "static/third-party-notices.json",
        source: JSON.stringify(gatherNotices(), null, 2),
      });
    },
  };
}

/** The pages are served from the root of the window's own address, never over the network. */
export default defineConfig({
  root: import.meta.dirname,
  base: "/",
  plugins: [react(), listCatalogs(), addLicences(), markStyleSheets()],
  define: {
    "import.meta.env.SIEVELAB_BUILD_TIME": JSON.stringify(new Date().toISOString()),
  },
  worker: { format: "es" },
  build: {
    outDir: "dist",
    assetsDir: "static",
    emptyOutDir: true,
    target: "chrome120",
    // Files come from the local disk: an inlined copy would only make the scripts longer.
    assetsInlineLimit: 0,
    sourcemap: true,
    reportCompressedSize: false,
  },
});
