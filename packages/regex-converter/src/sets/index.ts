export type { CharacterSet } from "./character-set.ts";
export { getLiteralCodePoint, getMemberSet } from "./token-sets.ts";
