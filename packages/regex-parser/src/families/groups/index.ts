export * from "./alternators.ts";
export * from "./branch-reset.ts";
export * from "./captures.ts";
export * from "./closer.ts";
export * from "./lookarounds.ts";
export * from "./opener.ts";
