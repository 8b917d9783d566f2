import moduleUrl from "../../../../engines/dist/pcre2lib.wasm?url";
import { createPcre2Engine, type Pcre2Engine } from "./pcre2-engine.ts";
import { loadPcre2Module } from "./pcre2-module.ts";

/** Loads the engine for a worker; each worker has one of its own. */
export async function loadPcre2Engine(): Promise<Pcre2Engine> {
  const program = await WebAssembly.compileStreaming(fetch(moduleUrl));
  return createPcre2Engine(await loadPcre2Module(program));
}
