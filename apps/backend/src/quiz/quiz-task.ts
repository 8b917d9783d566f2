import type { QuizFailure, QuizSolution, QuizTask } from "@sievelab/schemas";

type FailureKind = Exclude<QuizFailure["kind"], "restriction">;

type ExpectedOf<Kind extends FailureKind> = Extract<QuizFailure, { kind: Kind }>["expected"];

/** A text with what an answer must make of it. */
export type QuizTest = {
  [Kind in FailureKind]: {
    kind: Kind;
    input: string;
    expected: ExpectedOf<Kind>;
    /** Says in Markdown what the text is there for. It is shown to who fails it. */
    message: string;
  };
}[FailureKind];

/** Something that an answer may not use. */
export interface QuizRestriction {
  subject: "flags" | "expression";
  /** Found in the flags, or in the pattern. */
  forbidden: RegExp;
  message: string;
}

/** A task with everything that its judge needs. */
export interface QuizTaskDefinition
  extends Pick<QuizTask, "title" | "description" | "difficulty" | "taskType"> {
  successMessage: string;
  /** One that passes, and no longer than need be; a task without a substitution leaves it out. */
  modelAnswer: Partial<QuizSolution> & Pick<QuizSolution, "regex">;
  restriction?: QuizRestriction;
  /** Judged in this order. */
  tests: readonly QuizTest[];
}
