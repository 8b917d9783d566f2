export * from "./dotnet-references.ts";
export * from "./lazy-property.ts";
export * from "./octal-fallback.ts";
export * from "./reference-tokenizers.ts";
export * from "./reference-tokens.ts";
