export * from "./body.ts";
export * from "./config.ts";
export * from "./flavor-configs.ts";
export * from "./posix-names.ts";
export * from "./tokenizer.ts";
