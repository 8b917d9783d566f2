import { LOAD_LIMIT_MS } from "@sievelab/worker-client";
import { PATIENCE } from "./patience.ts";

/**
 * A script for pages: an engine may load for as long as the tests wait, not only for the time after which
 * the application gives up. A page that has it already stays as it is.
 */
export const patientPage = `if (!globalThis.isPatient) {
  const { setTimeout } = globalThis;
  globalThis.isPatient = true;
  globalThis.setTimeout = (run, delay, ...values) =>
    setTimeout(run, delay === ${LOAD_LIMIT_MS} ? ${PATIENCE} : delay, ...values);
}`;
