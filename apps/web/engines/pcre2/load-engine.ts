import moduleUrl from "../../../../engines/dist/pcre2lib.wasm?url";
import { loadCompiledEngine } from "../shared/load-compiled-engine.ts";
import { createPcre2Engine } from "./pcre2-engine.ts";
import { startPcre2Module } from "./pcre2-module.ts";

/** Loads the engine for a worker; answers a function that runs work on it. */
export const loadPcre2Engine = () =>
  loadCompiledEngine(moduleUrl, (program) => createPcre2Engine(startPcre2Module(program)));
