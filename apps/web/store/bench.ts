import { fileURLToPath } from "node:url";
import { build } from "vite";

/** Measures the store as the pages have it: only their build can put it together. */
export async function bench(): Promise<{ name: string; ratio: number; note: string }[]> {
  const built = await build({
    configFile: false,
    logLevel: "error",
    ssr: { noExternal: true },
    build: { write: false, ssr: fileURLToPath(new URL("keystrokes.fixture.ts", import.meta.url)) },
  });
  const [bundle] = [built].flat();
  if (!bundle || !("output" in bundle)) throw new Error("The store was not built.");
  const script = `data:text/javascript,${encodeURIComponent(bundle.output[0].code)}`;
  const module: typeof import("./keystrokes.fixture.ts") = await import(script);
  return module.measureKeystrokes();
}
