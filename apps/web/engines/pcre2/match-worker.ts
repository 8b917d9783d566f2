/*
 * Loads the PCRE2 engine before it begins to serve match requests; the options of each request
 * decide whether steps or a trace are wanted.
 */
import { getErrorMessage } from "@sievelab/worker-client";
import { EngineErrorCode } from "../engine-errors.ts";
import { serveMatches } from "../serve-engine.ts";
import { findMatches } from "./find-matches.ts";
import { loadPcre2Engine } from "./load-engine.ts";

const withEngine = await loadPcre2Engine();
serveMatches(
  (payload, options) => withEngine((engine) => findMatches(engine, payload, options)),
  (error) => getErrorMessage(error, EngineErrorCode.UNKNOWN_ERROR),
);
