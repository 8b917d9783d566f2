/*
 * Checks what the two parse functions return whatever the grammar: the tokens of an empty text,
 * the remembered last result, a new parse under earlier settings, and the slots that tokens keep.
 * Where a test uses `toBe`, it asks for the very same object, not an equal one. The shared
 * `options` record matters for this, because the memory compares records by identity.
 */
import { expect, it } from "vitest";
import type { RegexFlavor } from "./frame/flavors.ts";
import type { ParserOptions } from "./frame/state.ts";
import { parseRegex, parseSubstitution } from "./parse.ts";
import { reparseLike } from "./queries/reparse.ts";

const options: ParserOptions = { flavor: "pcre2", flags: "" };

it("gives an empty pattern its first alternative and nothing else", () => {
  const { tokens, patternError, state } = parseRegex("", options);
  expect(tokens).toEqual(state.tables.patternAlternators);
  expect(tokens).toHaveLength(1);
  expect(patternError).toBe(false);
  // A pattern's parse is handed an alternator token before any text is read; a replacement
  // string's parse gets none, so its list stays empty.
  expect(parseSubstitution("", options).tokens).toEqual([]);
});

it("remembers the last result for the very same options record", () => {
  const first = parseRegex("ab", options);
  // Replacement strings have a memory of their own, so this call does not push out the pattern's
  // result.
  parseSubstitution("xy", options);
  expect(parseRegex("ab", options)).toBe(first);
  // An equal copy of the record misses the memory, and its result takes the only place there. The
  // next call therefore misses too, even with the first record.
  expect(parseRegex("ab", { ...options })).not.toBe(first);
  expect(parseRegex("ab", options)).not.toBe(first);
});

it("parses another text under the settings of an earlier parse", () => {
  const settings: ParserOptions = {
    flavor: "pcre2",
    flags: "xi",
    delimiter: "~",
    featureFlags: { pcre2: { callouts: false } },
    decomposeQuotedLiterals: true,
  };
  const earlier = parseRegex("a", settings);
  const later = reparseLike("b", earlier);
  expect(later.source).toBe("b");
  expect(later.state.env).toEqual({ ...earlier.state.env, source: "b" });
  expect(later.state.flags.initial).toEqual(["x", "i"]);
  expect(reparseLike("b", earlier)).toBe(later);
  // The mode comes from the earlier result as well, so the caller need not say which of the two
  // parsers to use.
  expect(reparseLike("b", parseSubstitution("a", settings)).state.env.mode).toBe("substitution");
});

/** The slots of all tokens as "name=text". */
function listSlots(source: string, flavor: RegexFlavor): string[] {
  const { tokens } = parseRegex(source, { flavor, flags: "" });
  return tokens.flatMap(({ slots }) =>
    slots.map(({ name, start, end }) => `${name}=${source.slice(start, end)}`),
  );
}

// Slot texts are cut from the source by their offsets, so `(?1(1,<n>))` keeps the angle brackets
// in "returnedReferences=<n>". A slot without text is still listed: `{4,}` gives "maximum=" with
// nothing behind it.
it.each<[RegexFlavor, string, string[]]>([
  ["pcre2", "(?<year>\\d{4,})\\k<year>", ["name=year", "minimum=4", "maximum=", "reference=year"]],
  ["pcre2", "(a)(?1(1,<n>))", ["reference=1", "returnedReferences=1", "returnedReferences=<n>"]],
  ["pcre2", "(*MARK:a)(*scs:(1,2)b)", ["verb=MARK", "value=a", "references=1", "references=2"]],
  ["pcre2", "(?i-sm)(?#b)(?C1)", ["modifiers=i", "disabled modifiers=sm", "comment=b", "number=1"]],
  ["pcre2", "[[:^alpha:]\\x{41}]\\p{^Lu}", ["class=alpha", "hex=41", "property=^Lu"]],
  ["dotnet", "(?<n>a)(?<m-n>b)(?(m)c)", ["name=n", "name=m", "reference=n", "condition=m"]],
  ["javascript", "\\uD83D\\uDE00\\cA\\12", ["hex=D83D", "hex=DE00", "character=A"]],
  ["rust", "\\b{start}\\pL", ["boundary=start", "property=L"]],
  ["posix_ere", "[[.space.]]\\N{BULLET}", ["name=space", "name=BULLET"]],
])("%s: the tokens of %s keep what fills their forms", (flavor, source, slots) => {
  expect(listSlots(source, flavor)).toEqual(slots);
});
