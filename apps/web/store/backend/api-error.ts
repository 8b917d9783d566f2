import { isRecord } from "@sievelab/shared";

/** Statuses that say the user may no longer see a saved workspace. */
export const PERMALINK_ACCESS_LOST = [401, 403, 404];

/** The HTTP status of a failed request; what failed without one counts as "unavailable". */
export function getErrorStatus(error: unknown): number {
  return isRecord(error) && typeof error.status === "number" ? error.status : 503;
}

/** Gives null for a request that failed with one of these statuses; every other failure is raised. */
export async function unwrapOrNull<Answer>(
  request: { unwrap(): Promise<Answer> },
  statuses: readonly number[] = [],
): Promise<Answer | null> {
  try {
    return await request.unwrap();
  } catch (error) {
    if (statuses.includes(getErrorStatus(error))) return null;
    throw error;
  }
}
