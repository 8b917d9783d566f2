/*
 * Waits for the engine, then serves match requests by running `findMatches` on it.
 */
import { serveMatches } from "../serve-engine.ts";
import { findMatches } from "./find-matches.ts";
import { loadPosixEngine } from "./load-engine.ts";

const withEngine = await loadPosixEngine();
serveMatches((payload, options) => withEngine((engine) => findMatches(engine, payload, options)));
