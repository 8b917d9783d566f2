/*
 * Answers yes-or-no questions about a single token from its own fields. The two that accept
 * undefined answer false for it, so a failed lookup can be passed straight in.
 */
import type { GroupToken, Token } from "../frame/tokens.ts";

const capturingKinds: ReadonlySet<Token["kind"]> = new Set<GroupToken["kind"]>([
  "capturing",
  "named-capturing",
  "named-balancing",
]);

export function isCapturingGroupOpener(token: Token): boolean {
  return token.type === "group" && !token.isClosing && capturingKinds.has(token.kind);
}

/** Whether other tokens can stand inside this one. */
export function isScopeOpener(token: Token | undefined): boolean {
  switch (token?.type) {
    case "alternator":
      return true;
    case "group":
      // A closing parenthesis has the type "group" too, so the type alone would not tell an
      // opener.
      return !token.isClosing && token.kind !== "subst-conditional";
    case "char-class":
      return token.kind === "left-bracket";
    case "js-char-class-quote":
      return token.kind === "open";
    default:
      return false;
  }
}

export function isCompleteAndValid(token: Token | undefined): boolean {
  return token?.isComplete === true && !token.error;
}
