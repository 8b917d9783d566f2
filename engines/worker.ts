import type { RegexFlavor } from "@sievelab/regex-parser";
import { openEngine } from "./open-engine.ts";
import { serveEngine } from "./serve-engine.ts";

// Who starts the worker names it by the flavour.
serveEngine(await openEngine(self.name as RegexFlavor));
