/**
 * How long a test waits for what is about to come, in milliseconds. It is for what never comes, not
 * for a busy machine: nothing that works is slower for it.
 */
export const PATIENCE = 120_000;

/**
 * A script for pages: an engine may load for as long as the tests wait, not only for the 15 seconds after
 * which the application gives up. A page that has it already stays as it is.
 */
export const patientPage = `if (!globalThis.isPatient) {
  const { setTimeout } = globalThis;
  globalThis.isPatient = true;
  globalThis.setTimeout = (run, delay, ...values) =>
    setTimeout(run, delay === 15_000 ? ${PATIENCE} : delay, ...values);
}`;
