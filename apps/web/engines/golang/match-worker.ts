import moduleUrl from "../../../../engines/dist/re2.wasm?url";
import { serveMatches } from "../serve-engine.ts";
import { createRenewedEngine } from "../shared/renewed-engine.ts";
import { findMatches } from "./find-matches.ts";
import { createRe2Engine } from "./re2-engine.ts";
import { createRe2Module } from "./re2-module.ts";

const program = await WebAssembly.compileStreaming(fetch(moduleUrl));
const withEngine = createRenewedEngine(() => createRe2Engine(createRe2Module(program)));

serveMatches((payload) => withEngine((engine) => findMatches(engine, payload)));
