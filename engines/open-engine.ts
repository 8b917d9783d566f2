import type { RegexFlavor } from "@sievelab/regex-parser";
import type { Engine } from "./engine.ts";

const openPosixEngine = () => import("./posix/open-engine.ts");

/** The room of each flavour's engine. */
const rooms: Record<RegexFlavor, () => Promise<{ openEngine(): Promise<Engine> }>> = {
  pcre2: () => import("./pcre2/open-engine.ts"),
  pcre: () => import("./pcre/open-engine.ts"),
  javascript: () => import("./javascript/open-engine.ts"),
  python: () => import("./python/open-engine.ts"),
  golang: () => import("./re2/open-engine.ts"),
  java: () => import("./java/open-engine.ts"),
  dotnet: () => import("./dotnet/open-engine.ts"),
  rust: () => import("./rust/open-engine.ts"),
  posix_ere: openPosixEngine,
  posix_bre: openPosixEngine,
};

/** Loads the engine of a flavour, in a page's worker as in Node. */
export async function openEngine(flavor: RegexFlavor): Promise<Engine> {
  const { openEngine } = await rooms[flavor]();
  return openEngine();
}
