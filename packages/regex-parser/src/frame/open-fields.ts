import { computeMatchLength } from "./match-length.ts";
import { resolveTaint } from "./taints.ts";
import type { Token } from "./tokens.ts";

/**
 * What a token inherits instead of having it: lengths and taints that later tokens decide.
 *
 * The first read works them out and makes them the token's own. They are inherited because accessors defined on each
 * token would make parsing several times slower.
 */
const openFields: object = Object.create(Object.prototype, {
  matchLength: openField("matchLength", computeMatchLength),
  minMatchLength: openField("minMatchLength", computeMatchLength),
  maxMatchLength: openField("maxMatchLength", computeMatchLength),
  isStructurallyLimited: openField("isStructurallyLimited", computeMatchLength),
  taint: openField("taint", resolveTaint),
});

/** Leaves the fields that a token does not have yet open until somebody reads them. */
export function leaveFieldsOpen(token: Token): void {
  Object.setPrototypeOf(token, openFields);
}

/** Whether nobody has read the field since it was left open. */
export function isOpenField(token: Token, field: "maxMatchLength" | "taint"): boolean {
  return !Object.hasOwn(token, field);
}

/** A field that `settle` assigns when it is first read. */
function openField(field: keyof Token, settle: (token: Token) => void): PropertyDescriptor {
  return {
    get(this: Token): unknown {
      settle(this);
      return this[field];
    },
    set(this: Token, value: unknown) {
      Object.defineProperty(this, field, {
        value,
        writable: true,
        configurable: true,
        enumerable: true,
      });
    },
  };
}
