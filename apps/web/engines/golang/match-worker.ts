/*
 * Loads the RE2 module before it begins to serve, then runs each match request on the engine that
 * `withEngine` hands to the callback.
 */
import moduleUrl from "../../../../engines/dist/re2.wasm?url";
import { serveMatches } from "../serve-engine.ts";
import { loadCompiledEngine } from "../shared/load-compiled-engine.ts";
import { startModule } from "../shared/start-module.ts";
import { findMatches } from "./find-matches.ts";
import { createRe2Engine } from "./re2-engine.ts";

const withEngine = await loadCompiledEngine(moduleUrl, (program) =>
  createRe2Engine(startModule(program)),
);
serveMatches((payload) => withEngine((engine) => findMatches(engine, payload)));
