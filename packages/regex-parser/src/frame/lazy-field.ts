import type { Token } from "./tokens.ts";

/** A token's field that `resolve` assigns when it is first read; any assignment makes it a plain field. */
export function lazyField(field: keyof Token, resolve: (token: Token) => void): PropertyDescriptor {
  return {
    configurable: true,
    enumerable: true,
    get(this: Token): unknown {
      resolve(this);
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
