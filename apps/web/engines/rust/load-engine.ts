import moduleUrl from "../../../../engines/dist/rust.wasm?url";
import { keepRustEngine } from "./keep-engine.ts";

/** Loads the engine for a worker; the answer runs work on it. */
export const loadRustEngine = async () =>
  keepRustEngine(await WebAssembly.compileStreaming(fetch(moduleUrl)));
