import type { DotnetHelpers } from "./dotnet-helpers.ts";

const ROUNDS = 20;

/** In milliseconds: the run that the worker was started for comes first. */
const REST = 200;

/**
 * Runs a little between the worker's requests. The runtime translates what it runs often, but hardly in
 * the middle of a call: without this, a first run over much text takes five times as long as the next.
 */
export async function warmUp(helpers: DotnetHelpers): Promise<void> {
  const text = "on 2024-05-17; ".repeat(300);
  for (let round = 0; round < ROUNDS; round++) {
    await new Promise((resolve) => setTimeout(resolve, round === 0 ? REST : 0));
    helpers.RegexMatches(String.raw`(\w+)-(\d\d)|\w+`, text, 0, true).dispose();
  }
}
