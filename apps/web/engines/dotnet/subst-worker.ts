/*
 * Answers substitution requests in a worker; as the helpers are made once, all requests share one
 * engine.
 */
import { serveSubstitutions } from "../serve-engine.ts";
import { loadDotnetHelpers } from "./load-engine.ts";
import { substitute } from "./substitute.ts";
import { warmUp } from "./warm-up.ts";

const helpers = await loadDotnetHelpers();
await warmUp(helpers);
serveSubstitutions((payload, options) => substitute(helpers, payload, options));
