/**
 * A part of a flavour's vocabulary.
 *
 * The order is the one in which the entries are tried, so a name stands before its own prefixes.
 */
export type CharacterTable = ReadonlySet<string>;

const words = (text: string): CharacterTable => new Set(text.split(" "));

const join = (...tables: readonly CharacterTable[]): CharacterTable =>
  new Set(tables.flatMap((table) => [...table]));

/** The letters of the shorthand classes. */
export const shorthands = {
  generic: words("W w S s D d"),
  pcre: words("W w S s D d H h N V v R C"),
  java: words("W w S s D d R h H v V"),
  posixEre: words("W w V S s L l H h D d U u C"),
  posixBrackets: words("W w V S s L l H h D d U u"),
};

/** What follows the backslash of an anchor. */
export const anchors = {
  pcre: words("G A Z z"),
  java: words("A G Z z"),
  golang: words("A z"),
  python: words("A Z z"),
  dotnet: words("A Z z G"),
  rust: words("A z"),
  posixEre: words("G A Z z ` '"),
};

/** What follows the backslash of a word boundary. */
export const wordBoundaries = {
  generic: words("b B"),
  posixEre: words("b B < >"),
};

/** The sides of a word that Rust names in braces. */
export const rustBoundaryKinds = words("start end start-half end-half");

/** The letters of the escapes for one character. */
export const textEscapes = {
  pcre: words("a b t r n f e"),
  pcre2Replacement: words("a b t r n f e v"),
  javascript: words("b t r n f v"),
  java: words("a t r n f e"),
  javaReplacement: words("b t r n f"),
  golang: words("a t r n f v"),
  python: words("a b t r n f v"),
  dotnet: words("a b t r n f e v"),
  rust: words("a t r n f v"),
  rustReplacement: words("t r n"),
  posix: words("a t r n f e v"),
};

/** The letters that may not follow a backslash inside a class. */
export const classDisallowedEscapes = {
  pcre: words("N C R"),
  pcre2: words("C R K X A B G Z z"),
  pcre2Shorthands: words("N C R"),
  java: words("b R X"),
};

/** The punctuation that JavaScript's classes reserve under flag "v". */
export const classSetPunctuation = {
  single: words("( ) [ { } / - |"),
  double: words("& ! # $ % * + , . : ; < = > ? @ ` ~ ^"),
};

/** The letters with which older versions of PCRE would change the case of a text. */
export const pcreCaseEscapes = words("u U L l");

/** What PCRE2's flag "a" stands for. */
export const pcre2RestrictionFlags = words("aD aS aW aP aT");

/** The flags that PCRE2's "^" clears. */
export const pcre2ResetFlags = words("xx i m n r s x");

/** The flags that a pattern can switch itself. */
export const inlineModifiers = {
  pcre: words("m i x X s U J"),
  pcre2: join(pcre2RestrictionFlags, pcre2ResetFlags, words("a U J")),
  javascript: words("i m s"),
  java: words("d i m s u x U"),
  golang: words("i m s U"),
  python: words("i m s u a x"),
  dotnet: words("i m n s x"),
  rust: words("i m s U x u R"),
};

export const bareVerbs = words("ACCEPT F FAIL COMMIT PRUNE SKIP THEN");

const pcreNamedVerbs = words("PRUNE SKIP MARK THEN");

/** The verbs that can take a name. */
export const namedVerbs = {
  pcre: pcreNamedVerbs,
  pcre2: join(words("ACCEPT"), pcreNamedVerbs),
};

const pcreNumericVerbs = words("LIMIT_MATCH LIMIT_RECURSION");

/** The options that take a number. */
export const numericVerbs = {
  pcre: pcreNumericVerbs,
  pcre2: join(pcreNumericVerbs, words("LIMIT_DEPTH LIMIT_HEAP")),
};

const pcreStartVerbs = join(
  pcreNumericVerbs,
  words("NO_AUTO_POSSESS NO_START_OPT CR LF CRLF ANYCRLF ANY BSR_ANYCRLF BSR_UNICODE"),
  words("UTF UTF8 UTF16 UTF32 UCP"),
);

/** The options that stand at the start of a pattern. */
export const startVerbs = {
  pcre: pcreStartVerbs,
  pcre2: join(
    pcreStartVerbs,
    words("LIMIT_DEPTH LIMIT_HEAP NOTEMPTY NOTEMPTY_ATSTART NO_DOTSTAR_ANCHOR NUL NO_JIT"),
  ),
};

/** All verbs without a value that can stand at the start of a pattern. */
export const startPositionVerbs = {
  pcre: join(bareVerbs, startVerbs.pcre),
  pcre2: join(bareVerbs, startVerbs.pcre2),
};

export const posixClassNames = words(
  "alnum ascii alpha word blank cntrl digit graph lower print punct space upper xdigit",
);
