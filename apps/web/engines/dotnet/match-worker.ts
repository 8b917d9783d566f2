/*
 * Answers match requests in a worker; one .NET engine, loaded at the start, serves them all.
 */
import { serveMatches } from "../serve-engine.ts";
import { findMatches } from "./find-matches.ts";
import { loadDotnetHelpers } from "./load-engine.ts";
import { warmUp } from "./warm-up.ts";

const helpers = await loadDotnetHelpers();
await warmUp(helpers);
serveMatches((payload) => ({ packedMatchResult: findMatches(helpers, payload) }));
