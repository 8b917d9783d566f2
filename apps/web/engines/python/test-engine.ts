/*
 * Starts the Python engine in Node from the build's files on disk, by the same `startPythonEngine`
 * that the worker uses.
 */
import { readFile } from "node:fs/promises";
import { gunzipSync } from "node:zlib";
import type { CreateRuntime } from "../../../../engines/python/runtime.ts";
import { startPythonEngine } from "./start-engine.ts";

const PRODUCTS = new URL("../../../../engines/dist/python/", import.meta.url);

async function readPacked(name: string): Promise<Buffer<ArrayBuffer>> {
  // The packed files are gzip data, so they are unpacked here before they are compiled or used as
  // the image.
  return gunzipSync(await readFile(new URL(`${name}.packed`, PRODUCTS)));
}

/** For tests in Node: the built engine; `npx tsx engines/build.ts python` makes it. */
export async function loadTestEngine(mostMemory?: number) {
  const script: { default: CreateRuntime } = await import(new URL("runtime.mjs", PRODUCTS).href);
  return startPythonEngine(
    {
      createRuntime: script.default,
      program: await WebAssembly.compile(await readPacked("python.wasm")),
      image: await readPacked("memory"),
    },
    mostMemory,
  );
}
