import {
  computeMatchLength,
  exactMatchLength,
  knownLength,
  type MatchLength,
} from "./match-length.ts";
import {
  noTaint,
  ownTaint,
  resolveTaint,
  type TaintKind,
  type TaintLinks,
  taintLinks,
} from "./taints.ts";
import type { TokenContext } from "./templates.ts";
import type { ContainerToken, QuantifierToken, Token, TokenBase } from "./token-types.ts";

/** Shared by all tokens that have none, and never added to. */
const noRelations: Token[] = [];

/**
 * The fields that all tokens share.
 *
 * A class for two reasons: lengths and taints are worked out when somebody reads them, and parsing takes half the time
 * when the engine can lay out all tokens alike.
 */
export class TokenRecord<
  Type extends Token["type"] = Token["type"],
  Kind extends Token["kind"] = Token["kind"],
> implements TokenBase
{
  string: string;
  position: TokenBase["position"];
  stateData: TokenBase["stateData"];
  syntax: TokenBase["syntax"];
  slots: TokenBase["slots"];
  isComplete: boolean;
  parent: ContainerToken | undefined;
  children: Token[] | undefined = undefined;
  ignoreToken = false;
  quantifiable = false;
  quantifier: QuantifierToken | undefined = undefined;
  relatedTokens: Token[] = noRelations;
  error: TokenBase["error"] = undefined;
  [knownLength]: MatchLength | undefined = undefined;
  [ownTaint]: ReadonlySet<TaintKind> = noTaint;
  [taintLinks]: TaintLinks | undefined = undefined;

  constructor(
    readonly type: Type,
    readonly kind: Kind,
    context: Omit<TokenContext, "state" | "syntaxResult">,
    parent: ContainerToken | undefined,
  ) {
    this.string = context.string;
    this.position = context.position;
    this.stateData = context.stateData;
    this.syntax = context.syntax;
    this.slots = context.slots;
    this.isComplete = context.isComplete;
    this.parent = parent;
  }

  get previousToken(): TokenBase["previousToken"] {
    const { prevLogical, prevPhysical } = this.stateData.context;
    return { logical: prevLogical, physical: prevPhysical };
  }

  get matchLength(): number | undefined {
    const { min, max } = readLength(this);
    return min === max ? max : undefined;
  }

  /** Undefined leaves the length to the tokens that come later. */
  set matchLength(length: number | undefined) {
    this[knownLength] = length === undefined ? undefined : exactMatchLength(length);
  }

  get minMatchLength(): number | undefined {
    return readLength(this).min;
  }

  get maxMatchLength(): number | undefined {
    return readLength(this).max;
  }

  get isStructurallyLimited(): boolean {
    return readLength(this).isStructurallyLimited;
  }

  get taint(): ReadonlySet<TaintKind> {
    return resolveTaint(this as unknown as Token);
  }
}

function readLength(record: TokenRecord): MatchLength {
  return record[knownLength] ?? computeMatchLength(record as unknown as Token);
}
