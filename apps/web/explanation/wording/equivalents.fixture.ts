import type { RegexFlavor } from "@sievelab/regex-parser";
import { createMatchRunner, getDefaultRegexConfig } from "../../engines/index.ts";

/** Which of the characters each pattern matches, in the flavour's own engine. */
export async function findCharacters(
  flavor: RegexFlavor,
  flags: string,
  patterns: readonly string[],
  characters: string,
): Promise<string[]> {
  const runner = createMatchRunner();
  const { signal } = new AbortController();
  const { delimiter } = getDefaultRegexConfig(flavor);
  const workerOptions = { flavor, isDebugging: false, calculateSteps: false };
  const found: string[] = [];
  for (const regex of patterns) {
    const payload = { regex, flags: `g${flags}`, delimiter, testString: characters };
    const run = await runner.runMatch(payload, { signal, timeoutMs: 30_000, workerOptions });
    found.push(
      run.status === "success"
        ? run.data.result
            .getMatchResult()
            .map(([match]) => match?.content)
            .join("")
        : JSON.stringify(run),
    );
  }
  runner.dispose();
  return found;
}
