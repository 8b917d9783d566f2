import type { RegexFlavor } from "../frame/flavors.ts";

/** Patterns that the parser judges otherwise than the flavour's engine, on purpose. */
interface KnownDifference {
  flavor: RegexFlavor;
  /** The flags under which the judgements differ, each alone; none when absent. */
  flags?: readonly string[];
  patterns: readonly string[];
  reason: string;
}

const { raw } = String;

const pythonFlags = ["", "x", "a"];
const pcreFlags = ["", "u"];

export const knownDifferences: readonly KnownDifference[] = [
  {
    flavor: "javascript",
    patterns: [raw`\c1`, raw`\c!`, raw`[\c1]`, raw`[\c]`],
    reason: "A control escape without a letter is a slip, though the engine reads its backslash.",
  },
  {
    flavor: "javascript",
    patterns: [raw`\k`, raw`\k<n>`, raw`[\k]`],
    reason: "A named reference without a group is a slip, though the engine reads a plain k.",
  },
  {
    flavor: "javascript",
    patterns: [raw`\8`, raw`(a)\8`],
    reason: "A reference without a group is a slip, though the engine reads a plain digit.",
  },
  {
    flavor: "javascript",
    patterns: ["(?=a)*", "(?!a){2}"],
    reason: "Repeating an assertion is a slip that the engine allows for the sake of old pages.",
  },
  {
    flavor: "javascript",
    flags: ["", "u", "v"],
    patterns: [raw`(?<\u0061>b)`],
    reason: "Group names are written without escapes, as in the other flavours.",
  },
  {
    flavor: "javascript",
    flags: ["v"],
    patterns: ["[a--[]]", "[[]&&a]"],
    reason: "An empty class is no operand: the operation would do nothing.",
  },
  {
    flavor: "javascript",
    flags: ["v"],
    patterns: [raw`[^a--\q{bc}]`, raw`[^a&&\q{bc}]`],
    reason: "A negated class takes no strings, not even ones that an operator removes again.",
  },
  {
    flavor: "javascript",
    flags: ["v"],
    patterns: [raw`[^\p{RGI_Emoji}]`, raw`\P{RGI_Emoji}`],
    reason: "The engine itself reports negated properties of strings.",
  },
  {
    flavor: "python",
    flags: pythonFlags,
    patterns: ["a{,}"],
    reason: "Braces without a number are a slip, though the engine reads them as a star.",
  },
  {
    flavor: "python",
    flags: pythonFlags,
    patterns: [raw`\N{NO SUCH NAME}`],
    reason: "Only the engine knows characters by their names.",
  },
  {
    flavor: "python",
    flags: pythonFlags,
    patterns: ["a{4294967294}"],
    reason:
      "The limit is that of Python on a usual machine; the engine that runs here has half of it.",
  },
  {
    flavor: "python",
    flags: pythonFlags,
    patterns: ["(?P<a\u203f>b)", "(?P<e\u0301>b)", "(?P<\u0663>a)"],
    reason:
      "Group names are letters, digits and underscores, and only an ASCII digit can't be first.",
  },
  {
    flavor: "python",
    flags: pythonFlags,
    patterns: ["(?P<n>a(?(n)b|c))"],
    reason:
      "A condition on the group around it can only hold in a repetition, and is taken for a slip.",
  },
  {
    flavor: "posix_ere",
    patterns: ["a{2x", "a{2b", "a{2,3b"],
    reason:
      "A brace that opens no repetition is an error everywhere; the engine overlooks this one.",
  },
  {
    flavor: "posix_bre",
    patterns: [raw`a\{2\b`],
    reason:
      "A brace that opens no repetition is an error everywhere; the engine overlooks this one.",
  },
  {
    flavor: "posix_ere",
    patterns: [raw`[--\D]`, "[+-[:digit:]]", "[+-[=a=]]"],
    reason: "A class ends no range; the engine takes its first character for the end.",
  },
  {
    flavor: "posix_bre",
    patterns: [raw`[--\D]`, "[+-[:digit:]]"],
    reason: "A class ends no range; the engine takes its first character for the end.",
  },
  {
    flavor: "posix_ere",
    patterns: [raw`a\Q\E*`],
    reason: "An empty quotation is nothing to repeat; the engine repeats what stands before it.",
  },
  {
    flavor: "posix_ere",
    patterns: [
      raw`\N{ab}`,
      raw`\N{NO SUCH NAME}`,
      ...["[[.zz.]]", "[[....]]", "[a-[.space.]]", "[[=ab=]]", "[[=a=b=]]"],
    ],
    reason: "Only the engine knows characters by their names.",
  },
  {
    flavor: "posix_bre",
    patterns: ["[[.zz.]]", "[[=ab=]]", "[[=a=b=]]"],
    reason: "Only the engine knows characters by their names.",
  },
  {
    flavor: "pcre",
    patterns: [raw`\Q`, raw`\Q\E`, raw`\E`, raw`a\E`, raw`[a\E]`, raw`[\E-a]`],
    reason: "A quotation without text, or an end without a start, is a slip that matches nothing.",
  },
  {
    flavor: "pcre",
    patterns: [raw`\8`, raw`\9`, raw`\81`, raw`(a)\g-1`, "(?''a)", "(?P<>a)"],
    reason: "A reference or a group without its number or name is a slip.",
  },
  {
    flavor: "pcre",
    patterns: ["[[:<:]]*"],
    reason: "A word boundary in brackets is not repeated, like the other assertions of a place.",
  },
  {
    flavor: "pcre",
    patterns: ["(?J)(?|(?<n>a)|(b)(?<n>c))"],
    reason: "Where alternatives share their numbers, a name belongs to one number.",
  },
  {
    flavor: "pcre",
    patterns: ["(a)(?(R2)a|b)", "(a)(?(R0)a|b)"],
    reason: "A condition on a call names a group that is there.",
  },
  {
    flavor: "pcre",
    patterns: ["a(*PRUNE:)b", "a(*SKIP:)b", "a(*THEN:)b", "(*LIMIT_MATCH=)a"],
    reason: "Names of verbs follow the rules of the newer library.",
  },
  {
    flavor: "pcre",
    patterns: [raw`[a-\q]`, raw`[\2147483640]`],
    reason: "The engine reads something else than what stands there.",
  },
  {
    flavor: "pcre",
    patterns: ["(?R)", "(?R)?", "(?=(?R)a)"],
    reason: "Only the engine finds out that a call never ends.",
  },
  {
    flavor: "pcre",
    patterns: [
      ...["(?<=(?=a)*)a", "(?<=(?!a)*)a", "(?<=(?<!a)+)a", "(a(?<=(?1)))"],
      ...[raw`(?<=\R)a`, raw`(?<=a\R)`, raw`(?<=(?1))(\R)`],
      ...["(?<=(?(DEFINE)(a+))b)c", raw`(?J)(?<n>a)(?<n>b)(?<=(?3))(\k<n>)`],
    ],
    reason: "The engine measures lookbehinds by the forms in them, the parser by their text.",
  },
  {
    flavor: "pcre",
    patterns: [
      ...["a*(?#c)+", "a*(?#c)?", raw`\p{ Greek }`, "(*LIMIT_MATCH=99999999999)a"],
      "(*UTF)(?<é>a)",
    ],
    reason: "Comments, blanks, numbers and names are read as the newer library does.",
  },
  {
    flavor: "pcre2",
    flags: pcreFlags,
    patterns: [raw`\Q`, raw`\Q\E`, raw`\E`, raw`a\E`, raw`[a\E]`, raw`[\E-a]`],
    reason: "A quotation without text, or an end without a start, is a slip that matches nothing.",
  },
  {
    flavor: "pcre2",
    flags: pcreFlags,
    patterns: [raw`\x4`, raw`[\x4]`, raw`[\g]`, raw`[\k]`],
    reason: "A letter escape that lacks its digits or its name is a slip.",
  },
  {
    flavor: "pcre2",
    flags: pcreFlags,
    patterns: [
      ...[raw`\x{ 41 }`, raw`\o{ 101 }`, raw`(a)\g{ 1 }`, raw`(a)\g{ -1 }`],
      ...[raw`(?<n>a)\g{ n }`, raw`(?<n>a)\k{ n }`],
    ],
    reason: "Only a quantifier's braces may hold blanks.",
  },
  {
    flavor: "pcre2",
    flags: pcreFlags,
    patterns: [raw`\p{bidial}`],
    reason: "A bidirectional class is written with its key.",
  },
  {
    flavor: "pcre2",
    flags: pcreFlags,
    patterns: ["[[:<:]]*"],
    reason: "A word boundary in brackets is not repeated, like the other assertions of a place.",
  },
  {
    flavor: "pcre2",
    flags: pcreFlags,
    patterns: [raw`(?=(?1))(a\K)`, raw`(?!(?1))(a\K)`, raw`(?<=(?1))(a\K)`],
    reason: "An assertion may not move the start of the match through a call either.",
  },
  {
    flavor: "pcre2",
    flags: pcreFlags,
    patterns: ["(?J)(?|(?<n>a)|(b)(?<n>c))", "(?J)(?|(?<n>a)(?<n>b))"],
    reason: "Where alternatives share their numbers, a name belongs to one number.",
  },
  {
    flavor: "pcre2",
    flags: pcreFlags,
    patterns: [raw`(?<=\R)a`, raw`(?<=a\R)`],
    reason: "A line break has one or two characters, and is refused in lookbehinds.",
  },
  {
    flavor: "pcre2",
    flags: pcreFlags,
    patterns: [
      ...["(a)(?1(1))", "(a)(?1(1,1))", "(a)(?1(-1))", "(a)(?1(+1))(b)", "(a)(?-1(1))"],
      ...["(?<n>a)(?&n(<n>))", "(?<n>a)(?&n('n'))", "(?<n>a)(?P>n(1))", "(a)(?R(1))?"],
      "(?<n>a)(?R(<n>,'n',-1))?",
    ],
    reason: "Calls that return captures came with a later release than that of the engine.",
  },
  {
    flavor: "pcre2",
    flags: pcreFlags,
    patterns: ["(a)(?(R0)a|b)"],
    reason: "A condition on a call names a group that is there.",
  },
  {
    flavor: "pcre2",
    flags: pcreFlags,
    patterns: ["(?(VERSION<=10)a|b)", "(?(VERSION>=10.4)a|b|c)", "(?(VERSION>=1000)a)"],
    reason: "The form of a version condition is read more loosely, its number more strictly.",
  },
  {
    flavor: "pcre2",
    flags: pcreFlags,
    patterns: ["a(*COMMIT:go)b", "a(*FAIL:go)b", "a(*F:go)b"],
    reason: "These verbs take no name.",
  },
  {
    flavor: "pcre2",
    flags: pcreFlags,
    patterns: ["a(*PRUNE:)b", "a(*SKIP:)b", "a(*THEN:)b", "a(*ACCEPT:)b"],
    reason: "A colon without a name is a slip.",
  },
  {
    flavor: "pcre2",
    flags: pcreFlags,
    patterns: ["(*CASELESS_RESTRICT)a"],
    reason: "The letter r among the flags does the same.",
  },
  {
    flavor: "pcre2",
    flags: ["u"],
    patterns: ["(*TURKISH_CASING)a"],
    reason: "The option is newer than the parser's vocabulary.",
  },
  {
    flavor: "pcre2",
    flags: pcreFlags,
    patterns: ["(?C)a", "(?C1)a", "(?C'text')a"],
    reason: "The application needs callouts for itself, to count steps and to trace a match.",
  },
  {
    flavor: "pcre2",
    flags: pcreFlags,
    patterns: ["(*LIMIT_MATCH=99999999999)a", "(*FAIL=)", "(a)(*scs:(-0)a)(b)"],
    reason: "The engine is left to judge numbers that hardly anybody writes.",
  },
  {
    flavor: "golang",
    patterns: [raw`\C`],
    reason: "RE2 takes it, but Go's own package does not.",
  },
  {
    flavor: "golang",
    patterns: ["\\`"],
    reason: "The backtick ends the raw string that holds the pattern in a Go program.",
  },
  {
    flavor: "golang",
    patterns: ["(?<1>a)", "(?<1a>a)"],
    reason: "A name with a digit in front reads like a number where the group is referred to.",
  },
  {
    flavor: "golang",
    patterns: ["^*", "$+", raw`\b*`, "a{99999999999999999999}", raw`\Q\E`],
    reason: "It is a slip, though the engine makes some sense of it.",
  },
  {
    flavor: "golang",
    patterns: [raw`\p{ L }`, raw`[\Qa\E]`],
    reason: "The engine itself reports them.",
  },
  {
    flavor: "rust",
    flags: ["u", "", "ux"],
    patterns: ["^*", "$+", raw`\b*`],
    reason: "Repeating a position is a slip, though the engine makes some sense of it.",
  },
  {
    flavor: "rust",
    flags: ["u", "", "ux"],
    patterns: ["[--a]", "[a--]", "[+--]", "[--]", "[&&a]", "[a&&]", "[~~a]", "[a~~]"],
    reason: "An operator without an operand is a slip, though the engine takes an empty one.",
  },
  {
    flavor: "rust",
    flags: ["u", "", "ux"],
    patterns: ["a{ 1}", "a{1 }", "a{2, 3}", "(?<n.a>a)"],
    reason:
      "Quantifiers hold no blanks and names no marks but the underscore, as in most flavours.",
  },
  {
    flavor: "rust",
    flags: ["u", "", "ux"],
    patterns: ["(?:){65536}", "(?:){300}{300}"],
    reason:
      "The engine's limit is the size of the compiled pattern, which few greater counts keep.",
  },
  {
    flavor: "rust",
    flags: ["u", "", "ux"],
    patterns: ["[A-[b]]"],
    reason: "A class ends no range, though the engine can take its bracket for the last character.",
  },
  {
    flavor: "rust",
    flags: [""],
    patterns: ["é😀", raw`\u00E9`, raw`\u{1F600}`, raw`\U0001F600`],
    reason: "Outside Unicode mode, whoever writes a character beyond ASCII may expect a byte.",
  },
  {
    flavor: "rust",
    flags: ["u", "ux"],
    patterns: [raw`\p{sc!=Greek}`],
    reason: "A property is negated by a capital P.",
  },
  {
    flavor: "rust",
    flags: ["ux"],
    patterns: [raw`\x{ 41 }`],
    reason: "Extended mode ignores blanks between the parts of a pattern, not inside them.",
  },
  {
    flavor: "java",
    patterns: [
      ...["^*", "^+", "$?", "$*", "^{2}", raw`\b*`, raw`\b+`, raw`\B?`, raw`\A*`, raw`\z?`],
      ...[raw`\G+`, "(?=a)*", "(?!a)+", "(?<=a)?", "(?<=a){2}", "{1}", "a{2}{3}"],
    ],
    reason: "Repeating a position, nothing or a repetition is a slip that the engine lets pass.",
  },
  {
    flavor: "java",
    patterns: ["a{65536}"],
    reason: "Counts go no further than in most other flavours.",
  },
  {
    flavor: "java",
    patterns: [raw`\1`, raw`\8`, raw`\9`, raw`(a)\2`, raw`(a)\3`],
    reason: "A reference without a group can never match.",
  },
  {
    flavor: "java",
    patterns: ["(?<=(a)*)d", "(?<=a*?)b", "(?<=a++)b"],
    reason:
      "Of repetitions without a bound, the engine measures those of one character. It takes others only with nothing before them.",
  },
  {
    flavor: "java",
    patterns: ["[&&a]", "[a&&]", "[a&&&&b]", "[a&&]]", "[[a]&&]"],
    reason:
      "An intersection without an operand is a slip, though the engine makes some sense of it.",
  },
  {
    flavor: "java",
    patterns: [raw`\b{g}`, raw`\cé`],
    reason: "Borders of graphemes and control characters beyond ASCII are not known.",
  },
  {
    flavor: "java",
    patterns: [raw`\N{NO SUCH NAME}`],
    reason: "Only the engine knows characters by their names.",
  },
  {
    flavor: "java",
    patterns: [raw`\Q\E`, raw`\Q`, raw`a\Q\Eb`],
    reason: "Quoting nothing is a slip, though it does no harm.",
  },
  {
    flavor: "java",
    patterns: [
      ...[raw`\p{LC}`, raw`\p{L1}`, raw`\p{all}`, raw`\p{IsWhiteSpace}`],
      raw`\p{IsJoin_Control}`,
    ],
    reason: "The rarer names and spellings of properties are not known.",
  },
  {
    flavor: "java",
    patterns: [raw`\p{InGreek_and_Coptic}`],
    reason: "The engine itself reports block names in a spelling that it lacks.",
  },
  {
    flavor: "java",
    patterns: [
      ...["(?x)( ?i)a", "(?x)(? i)a", "(?x)( ?:a)", raw`(?x)\p {L}`, raw`(?x)\x 41`],
      ...[raw`(?x)(?<n>a)\k< n>`, "(?x)(?< n>a)", "(?x)(?<n >a)", "(?x)a{1, 3}"],
    ],
    reason: "Extended mode ignores blanks between the parts of a pattern, not inside them.",
  },
  {
    flavor: "dotnet",
    patterns: [
      ...["^*", "^+", "$?", "$*", "^{2}", raw`\b*`, raw`\b+`, raw`\B?`, raw`\A*`, raw`\z?`],
      raw`\G+`,
    ],
    reason: "Repeating a position is a slip, though the engine makes some sense of it.",
  },
  {
    flavor: "dotnet",
    patterns: ["(a)(?<-0>b)", "(?(0)a|b)", raw`(a)\k<0>`],
    reason: "The whole match is no group to refer to.",
  },
  {
    flavor: "dotnet",
    patterns: ["(a)?(?(1)(?i)b|c)", "(a)?(?(1)b|(?i)c)", "(a)?(?(1)b(?-i)|c)"],
    reason: "The engine refuses modifiers in the branches of some conditionals, the parser in all.",
  },
  {
    flavor: "dotnet",
    patterns: ["(?(a)(?i:b)|c)", raw`\p{ L }`],
    reason: "The engine itself reports them.",
  },
  {
    flavor: "dotnet",
    patterns: ["(?(?(a)b)c)"],
    reason: "A conditional is no condition of another one.",
  },
  {
    flavor: "dotnet",
    patterns: [raw`\18`, raw`\19`, raw`(a)\18`],
    reason: "An octal escape that doesn't begin with a zero has two digits.",
  },
  {
    flavor: "dotnet",
    patterns: [raw`(a)\<1>`, raw`(a)\'1'`],
    reason: "This old form of reference takes a name.",
  },
  {
    flavor: "dotnet",
    patterns: ["[-[a]]", "[^-[a]]"],
    reason: "A class is taken away from nothing, though the engine reads two characters.",
  },
  {
    flavor: "dotnet",
    patterns: [raw`\😀`, raw`\€`],
    reason: "Characters beyond ASCII need no backslash.",
  },
  {
    flavor: "dotnet",
    patterns: [raw`\c[`, raw`\c]`, raw`\c@`, raw`\c_`, "\\c\\"],
    reason: "Control escapes take letters only.",
  },
  {
    flavor: "dotnet",
    patterns: ["(?IMNSX)a", "(?I:a)", "(?+i)a", "(?i+m-s)a", "(?N)a", "(?X)a"],
    reason: "Modifiers are small letters, turned off behind a hyphen.",
  },
];
