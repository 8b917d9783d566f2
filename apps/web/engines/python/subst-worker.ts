/*
 * Waits for the engine, then serves substitution requests by running `substitute` on it.
 */
import { serveSubstitutions } from "../serve-engine.ts";
import { loadPythonEngine } from "./load-engine.ts";
import { substitute } from "./substitute.ts";

const withEngine = await loadPythonEngine();
serveSubstitutions((payload, options) =>
  withEngine((engine) => substitute(engine, payload, options)),
);
