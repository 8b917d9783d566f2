/** Sends reports of failures to the makers. */
export interface CrashReporter {
  start(options: CrashReportOptions): void;
  capture(error: unknown): void;
  /** Resolves when all reports are sent or the time is over. */
  flush(limitMilliseconds: number): Promise<void>;
}

/** Where reports go, and what they may hold. */
export interface CrashReportOptions {
  address: string;
  release: string;
  /** Changes each event before it is sent. */
  filter: (event: Record<string, unknown>) => Record<string, unknown>;
}
