import type { TestString, UnitTest } from "@sievelab/schemas";

/** The user's own examples as they were when a question was sent. */
export interface RegexCheckSnapshot {
  testStrings: TestString[];
  tests: UnitTest[];
  /** The longest run, in milliseconds. */
  timeoutMs: number;
}

export interface PipelineCheckSnapshot {
  input: string;
  timeoutMs: number;
}

/** How a proposed pattern did on the user's own unit tests and test strings. */
export interface RegexProposalCheck {
  status: "complete" | "invalid" | "timeout" | "error" | "cancelled";
  tests: {
    passed: number;
    failed: number;
    total: number;
    failures: { key: string; reason: string }[];
  };
  testStrings: {
    kind: "matches" | "replacements" | "extractions";
    checked: number;
    total: number;
    /** `index` counts from 1 over the strings that can be checked. */
    results: { index: number; count: number; key: string; name: string }[];
  };
  error: string | null;
}

/** How far a proposed pipeline got with the user's input, and whether it gave what was expected. */
export interface PipelineProposalCheck {
  status: "complete" | "error";
  completedLayers: number;
  totalLayers: number;
  failedLayerKey: string | null;
  failure: "regex" | "substitution" | "execution" | "limit" | null;
  /** Null when nothing was expected. */
  matchesExpectedOutput: boolean | null;
  /** The first place where the texts differ; only when the service knows the whole input already. */
  difference?: OutputDifference;
}

export interface OutputDifference {
  expectedStart: number;
  expectedEnd: number;
  actualStart: number;
  actualEnd: number;
  expected: string;
  actual: string;
  expectedLength: number;
  actualLength: number;
}
