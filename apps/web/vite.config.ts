import react from "@vitejs/plugin-react";
import { defineConfig } from "vite";

/** The pages are served from the root of the window's own address, never over the network. */
export default defineConfig({
  root: import.meta.dirname,
  base: "/",
  plugins: [react()],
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
