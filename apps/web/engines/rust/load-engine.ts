import moduleUrl from "../../../../engines/dist/rust.wasm?url";
import { loadCompiledEngine } from "../shared/load-compiled-engine.ts";
import { createRustEngine } from "./rust-engine.ts";
import { createRustModule, rustRenewal } from "./rust-module.ts";

/** Loads the engine for a worker; answers a function that runs work on it. */
export const loadRustEngine = () =>
  loadCompiledEngine(
    moduleUrl,
    (program) => createRustEngine(createRustModule(program)),
    rustRenewal,
  );
