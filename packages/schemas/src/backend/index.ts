export * from "./account-history.ts";
export * from "./assistant.ts";
export * from "./library-entry.ts";
export * from "./quiz.ts";
export * from "./redos-analysis.ts";
export * from "./saved-workspace.ts";
