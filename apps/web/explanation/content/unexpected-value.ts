/** Ends the work on a value outside the set that its caller knows. */
export function unexpectedExplanationValue(value: unknown): never {
  throw new Error(`Unexpected explanation value: ${describe(value)}`);
}

function describe(value: unknown): string | undefined {
  try {
    return JSON.stringify(value);
  } catch {
    // Tokens know their parents and children, so they have no JSON form.
    const { type, kind } = Object(value);
    return JSON.stringify({ type, kind });
  }
}
