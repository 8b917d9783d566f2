import type { Engine, MatchWorkerOptions, SubstWorkerOptions } from "../engine.ts";
import type { CompiledModule } from "./engine-memory.ts";

/** No flavour reads a pattern between these otherwise than it stands there. */
const delimiter = "#";

/** For tests: finds matches, with the options that most of them leave out. */
export const match = (
  engine: Pick<Engine, "match">,
  [regex, flags, testString]: readonly [regex: string, flags: string, testString: string],
  options: Partial<MatchWorkerOptions> = {},
) =>
  engine.match(
    { regex, flags, testString, delimiter },
    { flavor: "pcre2", isDebugging: false, calculateSteps: false, ...options },
  );

/** For tests: replaces matches. */
export const substitute = (
  engine: Pick<Engine, "substitute">,
  [regex, flags, testString, substString]: readonly [string, string, string, string],
  options: Partial<SubstWorkerOptions> = {},
) =>
  engine.substitute(
    { regex, flags, testString, substString, delimiter },
    { flavor: "pcre2", ...options },
  );

/** Takes all the memory that a module can get, but for less than a megabyte. */
export function fillMemory(module: CompiledModule): void {
  for (let size = 2 ** 30; size >= 2 ** 18; size /= 2) {
    while (module.malloc(size) !== 0);
  }
}
