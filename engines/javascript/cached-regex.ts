let cached: { regex: string; flags: string; expression: RegExp } | undefined;

const groupReference = /\\[1-9k]/;

/**
 * Chromium 156 passes over matches of a pattern such as `(\w+)-\1`: where one has failed, it begins anew only behind
 * all that the group took. With a lookahead in front it doesn't, and everything keeps its place.
 */
function compile(regex: string, flags: string): RegExp {
  // First as it is, since behind a lookahead more would be allowed, and errors quote the pattern.
  const expression = new RegExp(regex, flags);
  return groupReference.test(regex) ? new RegExp(`(?=)${regex}`, flags) : expression;
}

/** The compiled expression, set back to the start. The last one is kept, since test strings change more often. */
export function getCachedRegex(regex: string, flags: string): RegExp {
  if (cached?.regex !== regex || cached.flags !== flags) {
    cached = { regex, flags, expression: compile(regex, flags) };
  }
  cached.expression.lastIndex = 0;
  return cached.expression;
}

/** Makes the host forget the last match (`RegExp.$_` and the like), which holds on to the test string. */
export function forgetLastMatch(): void {
  /^/.test("");
}
