export * from "./balancing-groups.ts";
export * from "./conditional-groups.ts";
export * from "./dotnet-conditionals.ts";
export * from "./dotnet-numbering.ts";
