export * from "./comments.ts";
export * from "./inline-modifiers.ts";
