export * from "./brackets.ts";
export * from "./class-operators.ts";
export * from "./posix-classes.ts";
export * from "./ranges.ts";
