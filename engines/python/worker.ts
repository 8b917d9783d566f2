/*
 * Opens the Python engine, then hands it over to be served.
 */
import { serveEngine } from "../serve-engine.ts";
import { openEngine } from "./open-engine.ts";

serveEngine(await openEngine());
