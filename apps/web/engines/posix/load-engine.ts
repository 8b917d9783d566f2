import moduleUrl from "../../../../engines/dist/eregex.wasm?url";
import { loadCompiledEngine } from "../shared/load-compiled-engine.ts";
import { startModule } from "../shared/start-module.ts";
import { createPosixEngine } from "./posix-engine.ts";

/** Loads the engine for a worker; answers a function that runs work on it. */
export const loadPosixEngine = () =>
  loadCompiledEngine(moduleUrl, (program) => createPosixEngine(startModule(program)));
