/*
 * Loads the PCRE module before it begins to serve, then runs each match request, with its worker
 * options, on the engine that `withEngine` hands to the callback. `UNKNOWN_ERROR` is the fallback
 * for errors that yield no message.
 */
import { getErrorMessage } from "@sievelab/worker-client";
import moduleUrl from "../../../../engines/dist/pcrelib.wasm?url";
import { EngineErrorCode } from "../engine-errors.ts";
import { serveMatches } from "../serve-engine.ts";
import { loadCompiledEngine } from "../shared/load-compiled-engine.ts";
import { startModule } from "../shared/start-module.ts";
import { findMatches } from "./find-matches.ts";
import { createPcreEngine } from "./pcre-engine.ts";

const withEngine = await loadCompiledEngine(moduleUrl, (program) =>
  createPcreEngine(startModule(program)),
);
serveMatches(
  (payload, options) => withEngine((engine) => findMatches(engine, payload, options)),
  (error) => getErrorMessage(error, EngineErrorCode.UNKNOWN_ERROR),
);
