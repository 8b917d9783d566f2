import { readFile } from "node:fs/promises";
import { gunzipSync } from "node:zlib";
import { type DotnetHelpers, type DotnetScript, startDotnetHelpers } from "./dotnet-helpers.ts";

const PRODUCTS = new URL("../../../../engines/dist/dotnet/", import.meta.url);

async function readPacked(name: string): Promise<Response> {
  const headers = { "content-type": "application/wasm" };
  return new Response(gunzipSync(await readFile(new URL(`${name}.packed`, PRODUCTS))), { headers });
}

/** For tests in Node, once in each: the built engine; `npx tsx engines/build.ts dotnet` makes it. */
export async function loadTestEngine(): Promise<DotnetHelpers> {
  const script: DotnetScript = await import(new URL("dotnet.js", PRODUCTS).href);
  return startDotnetHelpers(script, (name) =>
    name.endsWith(".js") ? new URL(name, PRODUCTS).href : readPacked(name),
  );
}
