import type { DotnetHelpers } from "./dotnet-helpers.ts";

/** More of them make no first run quicker. */
const ROUNDS = 5;

/**
 * Runs a little before the worker takes requests. The runtime translates what it runs often, but hardly
 * in the middle of a call: without this, a first run over much text takes three times as long.
 */
export async function warmUp(helpers: DotnetHelpers): Promise<void> {
  const text = "on 2024-05-17; ".repeat(300);
  for (let round = 0; round < ROUNDS; round++) {
    await new Promise((resolve) => setTimeout(resolve));
    helpers.RegexMatches(String.raw`(\w+)-(\d\d)|\w+`, text, 0, true).dispose();
  }
}
