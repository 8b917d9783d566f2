import moduleUrl from "../../../../engines/dist/eregex.wasm?url";
import { createRenewedEngine } from "../shared/renewed-engine.ts";
import { createPosixEngine } from "./posix-engine.ts";
import { createPosixModule } from "./posix-module.ts";

/** Loads the engine for a worker; answers a function that runs work on it. */
export async function loadPosixEngine() {
  const program = await WebAssembly.compileStreaming(fetch(moduleUrl));
  return createRenewedEngine(() => createPosixEngine(createPosixModule(program)));
}
