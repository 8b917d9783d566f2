let cached: { regex: string; flags: string; expression: RegExp } | undefined;

/** The compiled expression, set back to the start. The last one is kept, since test strings change more often. */
export function getCachedRegex(regex: string, flags: string): RegExp {
  if (cached?.regex !== regex || cached.flags !== flags) {
    cached = { regex, flags, expression: new RegExp(regex, flags) };
  }
  cached.expression.lastIndex = 0;
  return cached.expression;
}

/** Makes the host forget the last match (`RegExp.$_` and the like), which holds on to the test string. */
export function forgetLastMatch(): void {
  /^/.test("");
}
