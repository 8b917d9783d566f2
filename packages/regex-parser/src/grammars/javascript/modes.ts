import type { StateView } from "../../frame/state.ts";
import { insideCharClass, outsideCharClass } from "../../frame/templates.ts";

/** Whether flag "u" or "v" makes the strict rules hold; without them nearly any text is a pattern. */
export function usesUnicodeSyntax(state: StateView): boolean {
  return state.unicode.syntaxEnabled;
}

/** Whether classes nest, subtract and hold strings. */
export function usesClassSets(state: StateView): boolean {
  return state.flags.current.includes("v");
}

export function insideClassSet(state: StateView): boolean {
  return usesClassSets(state) && insideCharClass(state);
}

export function insideStringDisjunction(state: StateView): boolean {
  return state.context.qEscapeDepth > 0;
}

export function outsideClassWithUnicodeSyntax(state: StateView): boolean {
  return usesUnicodeSyntax(state) && outsideCharClass(state);
}
