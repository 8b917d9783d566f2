/*
 * Loads the PCRE2 engine before it begins to serve substitution requests, with the same fallback
 * for errors as the match worker.
 */
import { getErrorMessage } from "@sievelab/worker-client";
import { EngineErrorCode } from "../engine-errors.ts";
import { serveSubstitutions } from "../serve-engine.ts";
import { loadPcre2Engine } from "./load-engine.ts";
import { substitute } from "./substitute.ts";

const withEngine = await loadPcre2Engine();
serveSubstitutions(
  (payload, options) => withEngine((engine) => substitute(engine, payload, options)),
  (error) => getErrorMessage(error, EngineErrorCode.UNKNOWN_ERROR),
);
