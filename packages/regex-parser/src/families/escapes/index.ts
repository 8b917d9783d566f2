export * from "./error-tokens.ts";
export * from "./escaped-literals.ts";
export * from "./named-characters.ts";
export * from "./numeric-escapes.ts";
export * from "./plain-text.ts";
export * from "./quoted-literals.ts";
export * from "./surrogate-pairs.ts";
export * from "./text-escapes.ts";
