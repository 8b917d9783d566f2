/** Searching more characters than this takes longer than the next frame can wait. */
export const LONGEST_PART = 20_000;
