/** The text of anything that was thrown, or the fallback when it says nothing. */
export function getErrorMessage(error: unknown, fallback = "Unknown worker error"): string {
  const message = error instanceof Error ? error.message : error;
  return typeof message === "string" && message !== "" ? message : fallback;
}
