import { computeMatchLength, type MatchLength } from "./match-length.ts";
import type { ParserState } from "./state.ts";
import { resolveTaint, type TaintKind } from "./taints.ts";
import type { Token } from "./tokens.ts";

/** Where a token keeps what later tokens decide about it. */
export const computed = Symbol("computed");

/** The lengths and taints that a token's contents or targets decide. */
export interface ComputedFields {
  /** Unset until somebody asks. */
  length?: MatchLength;
  /** Of a group: its length without its own quantifier, which is what references share. */
  bodyLength?: MatchLength;
  taint: ReadonlySet<TaintKind>;
  /** Taints can still arrive through references. */
  isTaintOpen: boolean;
  /** The references that take over the token's taints. */
  dependents?: Token[];
  state: ParserState;
}

/**
 * Lets a token work out, when they are read, the lengths and taints that it does not have itself.
 *
 * The accessors are inherited: defined on every such token they would make parsing several times slower.
 */
export function inheritComputedFields(token: Token, fields: ComputedFields): void {
  token[computed] = fields;
  Object.setPrototypeOf(token, accessors);
}

const accessors: object = Object.create(Object.prototype, {
  matchLength: accessor((token) => {
    const { min, max } = readLength(token);
    return min === max ? max : undefined;
  }),
  minMatchLength: accessor((token) => readLength(token).min),
  maxMatchLength: accessor((token) => readLength(token).max),
  isStructurallyLimited: accessor((token) => readLength(token).isStructurallyLimited),
  taint: accessor(resolveTaint),
});

function readLength(token: Token): MatchLength {
  return token[computed]?.length ?? computeMatchLength(token);
}

function accessor(read: (token: Token) => unknown): PropertyDescriptor {
  return {
    get(this: Token) {
      return read(this);
    },
  };
}
