import * as v from "valibot";

/** A failure that nobody expected. */
export const crashReportSchema = v.strictObject({
  message: v.string(),
  /** As the engine writes it, beginning with the error's name and message. */
  stack: v.string(),
});

export type CrashReport = v.InferOutput<typeof crashReportSchema>;
