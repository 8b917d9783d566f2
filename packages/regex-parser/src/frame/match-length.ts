import type { Token } from "./tokens.ts";

/** How much text a token can match, in code units; undefined means unknown, and a maximum can be infinite. */
export interface MatchLength {
  min: number | undefined;
  max: number | undefined;
  /** The pattern's structure bounds the maximum: no unbounded repetition takes part. */
  isStructurallyLimited: boolean;
}

/** What a token contains or refers to that some flavours restrict, mostly inside lookbehinds. */
export type TaintKind =
  | "backreference"
  | "code-unit"
  | "duplicate-name-backreference"
  | "grapheme"
  | "match-reset"
  | "returned-captures"
  | "string-member";

export declare function setMatchLength(token: Token, length: MatchLength): void;
export declare function computeMatchLength(token: Token): MatchLength;
export declare function multiplyMinLength(
  length: number | undefined,
  count: number,
): number | undefined;
export declare function multiplyMaxLength(
  length: number | undefined,
  count: number,
): number | undefined;
export declare function applyQuantifierToLength(length: MatchLength, token: Token): MatchLength;
export declare function quotedLiteralMatchLength(token: Token): MatchLength;
export declare function addTaint(token: Token, kind: TaintKind): void;
export declare function linkTaintDependent(reference: Token, target: Token): void;
export declare function resolveTaint(token: Token): void;
