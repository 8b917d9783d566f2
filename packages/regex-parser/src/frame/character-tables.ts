/** Turns a function that yields a list into one that yields its set, built on the first call. */
export function lazySet(list: () => Iterable<string>): () => ReadonlySet<string> {
  let set: ReadonlySet<string> | undefined;
  return () => {
    set ??= new Set(list());
    return set;
  };
}

/** Named lists of short strings with their sets. */
interface CharacterTableRegistry {
  /** The key's list in its stored order, shared by all callers; nothing for an unknown key. */
  values(key: string): readonly string[] | undefined;
  get(key: string): ReadonlySet<string>;
  has(key: string, value: string): boolean;
}

function createRegistry(
  record: Readonly<Record<string, readonly string[]>>,
): CharacterTableRegistry {
  const lists = new Map(Object.entries(record));
  const sets = new Map<string, () => ReadonlySet<string>>();
  const get = (key: string) => {
    let set = sets.get(key);
    if (!set) {
      set = lazySet(() => lists.get(key) ?? []);
      sets.set(key, set);
    }
    return set();
  };
  return {
    values: (key) => lists.get(key),
    get,
    has: (key, value) => get(key).has(value),
  };
}

const words = (text: string) => text.split(" ");

/** What PCRE2's flag "a" stands for. */
export const pcre2RestrictionFlags: readonly string[] = words("aD aS aW aP aT");

/** The flags that PCRE2's "^" clears. */
export const pcre2ResetFlags: readonly string[] = words("xx i m n r s x");

const bareVerbs = words("ACCEPT F FAIL COMMIT PRUNE SKIP THEN");
const pcreNumericVerbs = words("LIMIT_MATCH LIMIT_RECURSION");
const pcreStartVerbs = [
  ...pcreNumericVerbs,
  ...words("NO_AUTO_POSSESS NO_START_OPT CR LF CRLF ANYCRLF ANY BSR_ANYCRLF BSR_UNICODE"),
  ...words("UTF UTF8 UTF16 UTF32 UCP"),
];
const pcre2StartVerbs = [
  ...pcreStartVerbs,
  ...words("LIMIT_DEPTH LIMIT_HEAP NOTEMPTY NOTEMPTY_ATSTART NO_DOTSTAR_ANCHOR NUL NO_JIT"),
];

/**
 * The flavours' vocabulary.
 *
 * The order of a list is the order in which its entries are tried, so a name stands before its own prefixes. Entries of
 * the escape, anchor, shorthand and word-boundary lists are what follows a backslash.
 */
export const characterTableRegistry = createRegistry({
  "generic-meta-tokens": words("W w S s D d"),
  "pcre-meta-tokens": words("W w S s D d H h N V v R C"),
  "java-meta-tokens": words("W w S s D d R h H v V"),
  "posix-ere-meta-tokens": words("W w V S s L l H h D d U u C"),
  "posix-char-class-meta-tokens": words("W w V S s L l H h D d U u"),

  "pcre-anchors": words("G A Z z"),
  "java-anchors": words("A G Z z"),
  "golang-anchors": words("A z"),
  "python-anchors": words("A Z z"),
  "dotnet-anchors": words("A Z z G"),
  "rust-anchors": words("A z"),
  "posix-ere-anchors": words("G A Z z ` '"),

  "generic-word-boundaries": words("b B"),
  "posix-ere-word-boundaries": words("b B < >"),
  "rust-word-boundary-kinds": words("start end start-half end-half"),

  "pcre-text-escapes": words("a b t r n f e"),
  "pcre2-substitution-text-escapes": words("a b t r n f e v"),
  "javascript-text-escapes": words("b t r n f v"),
  "java-text-escapes": words("a t r n f e"),
  "java-substitution-text-escapes": words("b t r n f"),
  "golang-text-escapes": words("a t r n f v"),
  "python-text-escapes": words("a b t r n f v"),
  "dotnet-text-escapes": words("a b t r n f e v"),
  "rust-text-escapes": words("a t r n f v"),
  "rust-substitution-text-escapes": words("t r n"),
  "posix-ere-text-escapes": words("a t r n f e v"),
  "posix-substitution-text-escapes": words("a t r n f e v"),

  "pcre-char-class-disallowed-meta-tokens": words("N C"),
  "pcre2-char-class-disallowed-meta-tokens": words("N C R"),
  "pcre2-char-class-disallowed-simple-escapes": words("C R K X A B G Z z"),
  "java-char-class-disallowed-simple-escapes": words("b R X"),
  "javascript-unicode-char-class-disallowed-single-characters": words("( ) [ { } / - |"),
  "javascript-unicode-char-class-disallowed-double-characters": words(
    "& ! # $ % * + , . : ; < = > ? @ ` ~ ^",
  ),

  "pcre-inline-modifiers": words("m i x X s U J"),
  "pcre2-inline-modifiers": [...pcre2RestrictionFlags, ...pcre2ResetFlags, "a", "U", "J"],
  "javascript-inline-modifiers": words("i m s"),
  "java-inline-modifiers": words("d i m s u x U"),
  "golang-inline-modifiers": words("i m s U"),
  "python-inline-modifiers": words("i m s u a x"),
  "dotnet-inline-modifiers": words("i m n s x"),
  "rust-inline-modifiers": words("i m s U x u R"),

  "pcre-bare-verb-names": bareVerbs,
  "pcre-start-verb-names": pcreStartVerbs,
  "pcre2-start-verb-names": pcre2StartVerbs,
  "pcre-start-position-verb-names": [...bareVerbs, ...pcreStartVerbs],
  "pcre2-start-position-verb-names": [...bareVerbs, ...pcre2StartVerbs],
  "pcre-numeric-verbs": [...pcreNumericVerbs, "LIMIT_DEPTH", "LIMIT_HEAP"],
  "pcre1-numeric-verbs": pcreNumericVerbs,
  "pcre-named-verbs": words("ACCEPT PRUNE SKIP MARK THEN"),

  "posix-class-names": words(
    "alnum ascii alpha word blank cntrl digit graph lower print punct space upper xdigit",
  ),
  "pcre-legacy-disallowed-text-escapes": words("u U L l"),
  "pcre-unicode-properties": words("C L M N P S Z"),
});
