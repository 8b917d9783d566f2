/** An answer to a task; it always stands for PCRE2. */
export interface QuizSolution {
  regex: string;
  flags: string;
  delimiter: string;
  /** Empty for a task that asks for matches. */
  substitution: string;
}

type NoSolution = Record<keyof QuizSolution, null>;

/** A task with the user's progress. */
export interface QuizTask {
  taskNumber: number;
  /** Stands before the title. */
  index: number | string;
  title: string;
  /** Markdown. */
  description: string;
  difficulty: "easy" | "medium" | "hard";
  /** "SUB" asks for a substitution, everything else for matches. */
  taskType: string;
  /** The user's best answer passes the tests of today. */
  hasSolved: boolean;
  /** Nobody has a shorter one. */
  isBestScore: boolean;
  /** The user's shortest answer that passed. */
  best: QuizSolution | NoSolution;
  /** The user's last judged answer. */
  latest: QuizSolution | NoSolution;
}

/** How many solvers have their best answer at one length; lists begin with the shortest. */
export interface QuizScoreEntry {
  /** The length of the answer in UTF-16 code units, with the delimiter counted twice. */
  score: number;
  totalUsers: number;
  /** 0 to 100. */
  totalUsersPercent: number;
}

/** What the judge says of an answer. */
export type QuizVerdict =
  | { status: "passed"; successMessage: string }
  | { status: "failed"; failure: QuizFailure }
  /** The engine refuses the pattern, at a place if it names one. */
  | { status: "invalid"; message: string; offset?: number }
  | { status: "limited"; limit: "time" | "memory" | "output" };

/** The first test that an answer fails. */
export type QuizFailure = Miss & {
  /** Markdown. */
  message: string;
  /** The text that caught the answer. */
  input: string;
  /** Values were shortened or left out. */
  truncated: boolean;
};

/** What was wanted, and what the answer gave instead. */
type Miss =
  // A match, or none.
  | { kind: "presence"; expected: boolean; actual: number }
  | { kind: "count"; expected: number; actual: number }
  // One match of the whole input, or none.
  | { kind: "validation"; expected: boolean; actual: string[] }
  | { kind: "matches"; expected: string[]; actual: string[] }
  // Null stands for a group that took no part.
  | { kind: "captures"; expected: (string | null)[]; actual: (string | null)[] }
  | { kind: "replacement"; expected: string; actual: string }
  // One of several results.
  | { kind: "replacement-options"; expected: string[]; actual: string }
  // Something is forbidden; the input is then the user's flags or pattern.
  | { kind: "restriction"; subject: "flags" | "expression" };
