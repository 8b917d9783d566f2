import { openEngine } from "../../../../engines/open-engine.ts";
import { match } from "../../../../engines/shared/test-runs.ts";
import { EngineError } from "../../../worker-client/src/index.ts";
import type { RegexFlavor } from "../frame/flavors.ts";

/** Gives the engine's message for a pattern that it refuses. */
type Judge = (pattern: string, flags: string) => string | undefined;

const judges = new Map<RegexFlavor, Promise<Judge>>();

/** Loads a flavour's engine, once. */
export function loadJudge(flavor: RegexFlavor): Promise<Judge> {
  let judge = judges.get(flavor);
  if (!judge) {
    judge = createJudge(flavor);
    judges.set(flavor, judge);
  }
  return judge;
}

async function createJudge(flavor: RegexFlavor): Promise<Judge> {
  const engine = await openEngine(flavor);
  return (pattern, flags) => {
    try {
      match(engine, [pattern, flags, ""], { flavor });
      return undefined;
    } catch (error) {
      // A code tells of a pattern that was taken, but whose run failed.
      if (error instanceof EngineError && typeof error.value === "number") return undefined;
      return error instanceof Error ? error.message : String(error);
    }
  };
}
