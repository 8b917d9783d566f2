import { getErrorMessage, serveRuns } from "@sievelab/worker-client";
import moduleUrl from "../../../../engines/dist/pcrelib.wasm?url";
import { EngineErrorCode } from "../engine-errors.ts";
import { getTransferBuffers } from "../packed-match-result.ts";
import { loadCompiledEngine } from "../shared/load-compiled-engine.ts";
import { startModule } from "../shared/start-module.ts";
import type { MatchPayload, MatchWorkerOptions } from "../worker-messages.ts";
import { findMatches } from "./find-matches.ts";
import { createPcreEngine } from "./pcre-engine.ts";

const withEngine = await loadCompiledEngine(moduleUrl, (program) =>
  createPcreEngine(startModule(program)),
);
serveRuns(
  (payload: MatchPayload, options: MatchWorkerOptions) => {
    const result = withEngine((engine) => findMatches(engine, payload, options));
    return { payload: result, transfer: getTransferBuffers(result.packedMatchResult) };
  },
  (error) => getErrorMessage(error, EngineErrorCode.UNKNOWN_ERROR),
);
