export * from "./brackets.ts";
export * from "./class-operators.ts";
export * from "./collating-elements.ts";
export * from "./posix-classes.ts";
export * from "./ranges.ts";

export * from "./word-boundaries.ts";
