/**
 * How long a test waits for what is about to come, in milliseconds. It is for what never comes, not
 * for a busy machine: nothing that works is slower for it.
 */
export const PATIENCE = 120_000;
