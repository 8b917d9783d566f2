import { loadTestEngine as loadDotnet } from "../../../../apps/web/engines/dotnet/test-engine.ts";
import { loadTestEngine as loadRe2 } from "../../../../apps/web/engines/golang/test-engine.ts";
import { loadTestEngine as loadPcre } from "../../../../apps/web/engines/pcre/test-engine.ts";
import { loadTestEngine as loadPcre2 } from "../../../../apps/web/engines/pcre2/test-engine.ts";
import { loadTestEngine as loadPosix } from "../../../../apps/web/engines/posix/test-engine.ts";
import { loadTestEngine as loadPython } from "../../../../apps/web/engines/python/test-engine.ts";
import { loadTestEngine as loadRust } from "../../../../apps/web/engines/rust/test-engine.ts";
import { javaMatches } from "../../../../engines/java/index.ts";
import type { RegexFlavor } from "../frame/flavors.ts";

/** Has an engine read a pattern; throws where the engine refuses it. */
type Compile = (pattern: string, flags: string) => void;

/** The engines that the application's workers run. */
const loaders: Record<RegexFlavor, () => Compile | Promise<Compile>> = {
  pcre2() {
    const engine = loadPcre2();
    return (pattern, flags) => engine.compilePattern(pattern, flags, { mode: "match" });
  },
  pcre() {
    const engine = loadPcre();
    return (pattern, flags) => engine.compilePattern(pattern, flags);
  },
  javascript: () => (pattern, flags) => new RegExp(pattern, flags),
  async python() {
    const withEngine = await loadPython();
    return (pattern, flags) => withEngine((engine) => engine.runMatch(pattern, flags, ""));
  },
  golang() {
    const engine = loadRe2();
    return (pattern, flags) => engine.compilePattern(pattern, flags);
  },
  java: () => (pattern) => {
    const [, , , fault] = javaMatches(pattern, "", 0, false);
    if (fault) throw new Error(fault[0]);
  },
  async dotnet() {
    const helpers = await loadDotnet();
    return (pattern) => helpers.RegexMatches(pattern, "", 0, false).dispose();
  },
  rust() {
    const { runMatch } = loadRust();
    return (pattern, flags) => runMatch(pattern, flags, '"', "");
  },
  posix_ere: () => loadPosixCompiler("posix_ere"),
  posix_bre: () => loadPosixCompiler("posix_bre"),
};

function loadPosixCompiler(flavor: "posix_ere" | "posix_bre"): Compile {
  const engine = loadPosix();
  return (pattern, flags) => engine.compilePattern(pattern, flags, flavor);
}

/** Gives the engine's message for a pattern that it refuses. */
type Judge = (pattern: string, flags: string) => string | undefined;

const judges = new Map<RegexFlavor, Promise<Judge>>();

/** Loads a flavour's engine, once. */
export function loadJudge(flavor: RegexFlavor): Promise<Judge> {
  let judge = judges.get(flavor);
  if (!judge) {
    judge = Promise.resolve(loaders[flavor]()).then(toJudge);
    judges.set(flavor, judge);
  }
  return judge;
}

function toJudge(compile: Compile): Judge {
  return (pattern, flags) => {
    try {
      compile(pattern, flags);
      return undefined;
    } catch (error) {
      return error instanceof Error ? error.message : String(error);
    }
  };
}
