import type { TextKey } from "@sievelab/translations";
import { allBut, everyFlavor, type OutsideReference, type QuickrefEntry } from "./entry.ts";
import { patternOfNamedGroup, textOfNamedGroup } from "./group-references.ts";

const { raw } = String;

const categoryList: OutsideReference = {
  address: "https://www.unicode.org/reports/tr44/#General_Category_Values",
};
const categoryIntroduction: OutsideReference = {
  address: "https://en.wikipedia.org/wiki/Unicode_character_property#General_Category",
};
const characterTable: OutsideReference = {
  text: "Table of all Unicode characters",
  address: "https://www.unicode.org/charts/",
};
const octalTable: OutsideReference = {
  text: "Table of characters with their octal codes",
  address: "https://man7.org/linux/man-pages/man7/ascii.7.html",
};
const controlCharacters: OutsideReference = {
  text: "Article on control characters",
  address: "https://en.wikipedia.org/wiki/Control_character",
};

const patternOfNumberedGroup = {
  title: "Pattern of group n again",
  description: "Runs the pattern of group n here, so it may match other text than the group did.",
  keywords: "subroutine call reuse pattern recursion",
} satisfies Partial<QuickrefEntry>;

const characterByCode = {
  title: "Character by its code",
  links: [characterTable],
  keywords: "code point codepoint unicode hex hexadecimal escapes",
} satisfies Partial<QuickrefEntry>;

/** Describes a class that in some flavors holds more than ASCII. */
function describeShorthand(text: TextKey): Pick<QuickrefEntry, "description" | "descriptionIn"> {
  return {
    description: text,
    descriptionIn: [
      {
        flavors: ["dotnet", "posix_ere"],
        description: [text, "Characters beyond ASCII count too."],
      },
      {
        flavors: ["pcre", "pcre2", "rust"],
        description: [text, "With the flag `/u`, characters beyond ASCII count too."],
      },
      {
        flavors: ["java"],
        description: [text, "With the flag `/U`, characters beyond ASCII count too."],
      },
      {
        flavors: ["python"],
        description: [text, "Without the flag `/a`, characters beyond ASCII count too."],
      },
    ],
  };
}

export const metaSequences: readonly QuickrefEntry[] = [
  {
    token: ".",
    title: "Any single character",
    description:
      "Matches any one character except a line break. With the flag `/s`, a line break too.",
    example: { regex: "c.t", flags: "g", testString: "«cat», «cut» and ct" },
    keywords: "any anything character dot period wildcard joker everything",
    flavors: everyFlavor,
    basic: true,
  },
  {
    token: "a|b",
    title: "Either a or b",
    description: "Matches what stands on either side of the bar.",
    example: { regex: "cat|dog", flags: "g", testString: "a «cat» and a «dog»" },
    keywords: "or either alternative alternatives alternation choice bar pipe",
    flavors: allBut("posix_bre"),
    basic: true,
  },
  {
    token: raw`\s`,
    title: "Any whitespace character",
    description: "Matches one space, tab or line break.",
    example: { regex: raw`\s`, flags: "g", testString: "one« »two« »three" },
    keywords: "space spaces blank blanks whitespace white gap tab",
    flavors: allBut("posix_bre"),
    basic: true,
  },
  {
    token: raw`\S`,
    title: "Any non-whitespace character",
    description: "Matches one character that is not a space, tab or line break.",
    example: { regex: raw`\S`, flags: "g", testString: "«B»«e»«d» «7»«!»" },
    keywords: "space whitespace white nonspace nonblank visible blanks except",
    flavors: allBut("posix_bre"),
    basic: true,
  },
  {
    token: raw`\d`,
    title: "Any digit",
    ...describeShorthand("Matches one digit from 0 to 9."),
    example: { regex: raw`\d`, flags: "g", testString: "Room «1»«2»b" },
    keywords: "digit digits number numbers numeral numeric figure decimal",
    flavors: allBut("posix_bre"),
    basic: true,
  },
  {
    token: raw`\D`,
    title: "Any non-digit",
    description: "Matches one character that is not a digit.",
    example: { regex: raw`\D`, flags: "g", testString: "«R»«o»«o»«m»« »12«b»" },
    keywords: "digit number numeric nondigit except",
    flavors: allBut("posix_bre"),
    basic: true,
  },
  {
    token: raw`\w`,
    title: "Any word character",
    ...describeShorthand("Matches one letter, digit or underscore."),
    example: { regex: raw`\w`, flags: "g", testString: "«n»«o»«_»«1», «o»«k»" },
    keywords: "word words letters digits underscore alphanumeric identifier",
    flavors: allBut("posix_bre"),
    basic: true,
  },
  {
    token: raw`\W`,
    title: "Any non-word character",
    description: "Matches one character that is not a letter, digit or underscore.",
    example: { regex: raw`\W`, flags: "g", testString: "no_1«,»« »ok" },
    keywords: "word nonword letters punctuation signs symbols except",
    flavors: allBut("posix_bre"),
    basic: true,
  },
  {
    token: raw`\X`,
    title: "Unicode grapheme cluster",
    description: "Matches what a reader sees as one character, with all its accents.",
    example: { regex: raw`\X`, flags: "g", testString: "«c»«a»«f»«e\u0301»" },
    keywords: "grapheme cluster accents combining emoji visible",
    flavors: ["pcre", "pcre2", "java"],
  },
  {
    token: raw`\C`,
    title: "One data unit",
    description:
      "Matches one unit of the text in memory, which may be half a character. Use it without " +
      "the flag `/u`.",
    example: { regex: raw`\C\C`, testString: "«😀»" },
    keywords: "byte bytes data unit raw half",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: raw`\R`,
    title: "Line break",
    description: "Matches one line break of any kind: `\\r\\n` counts as one.",
    example: { regex: raw`,\R`, flags: "g", testString: "red«,\n»green«,\n»blue" },
    keywords: "linebreaks newlines breaks crlf windows",
    flavors: ["pcre", "pcre2", "java"],
  },
  {
    token: raw`\N`,
    title: "Anything but a newline",
    description: "Matches one character that is not a line break, whatever the flags.",
    example: { regex: raw`\N+`, flags: "g", testString: "«one line»\n«and another»" },
    keywords: "nonnewline any except newlines rest",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: raw`\v`,
    title: "Vertical whitespace",
    description:
      "Matches a vertical tab. In PCRE, PCRE2 and Java, also any character that ends a line.",
    example: { regex: raw`\v`, testString: "up«\v»down" },
    keywords: "vertical vt tabs whitespaces blanks 11 U+000B u000b",
    flavors: allBut("posix_bre"),
  },
  {
    token: raw`\V`,
    title: "Anything but vertical whitespace",
    description: "Matches one character that does not end a line.",
    example: { regex: raw`\V+`, flags: "g", testString: "«one line»\n«and another»" },
    keywords: "nonvertical vertical negated except whitespaces",
    flavors: ["pcre", "pcre2", "java"],
  },
  {
    token: raw`\h`,
    title: "Horizontal whitespace",
    description: "Matches one space or tab, but no line break.",
    example: { regex: raw`\h`, flags: "g", testString: "a« »b«\t»c" },
    keywords: "horizontal spaces tabs whitespaces blanks",
    flavors: ["pcre", "pcre2", "java", "posix_ere"],
  },
  {
    token: raw`\H`,
    title: "Anything but horizontal whitespace",
    description: "Matches one character that is not a space or a tab, even a line break.",
    example: { regex: raw`\H`, flags: "g", testString: "«a» «b»\t«c»" },
    keywords: "nonhorizontal horizontal negated except whitespaces",
    flavors: ["pcre", "pcre2", "java", "posix_ere"],
  },
  {
    token: raw`\K`,
    title: "Reset match",
    description: "Starts the match here: what came before must be there, but is left out.",
    example: { regex: raw`id=\K\d+`, flags: "g", testString: "id=«12», size=3" },
    keywords: "keep reset drop forget discard lookbehind",
    flavors: ["pcre", "pcre2"],
  },
  {
    token: raw`\#`,
    title: "Same text as group #",
    description: "Matches again what the group with that number matched: `\\1` repeats group 1.",
    example: { regex: raw`(\w)\1`, flags: "g", testString: "a«1|p»«p»les and e«1|g»«g»s" },
    keywords: "same again repeated double twice duplicate backreference backref",
    alsoCalled: ["Numeric Backreference"],
    flavors: allBut("golang", "rust", "posix_ere", "posix_bre"),
  },
  {
    token: raw`\1`,
    title: "Same text as group 1",
    description: "Matches again what group 1 matched; `\\2` does so for group 2.",
    example: { regex: raw`\([a-z]\)\1`, flags: "g", testString: "a«1|p»«p»les and e«1|g»«g»s" },
    keywords: "same again repeated double twice duplicate backreference backref",
    alsoCalled: ["Numeric Backreference"],
    flavors: ["posix_bre"],
  },
  {
    token: raw`\pX`,
    title: "Unicode category",
    description:
      "Matches one character of the category with that letter: `\\pL` matches any letter.",
    links: [categoryList],
    example: { regex: raw`\pL`, flags: "g", testString: "«Å»«s»«e», 7" },
    keywords: "unicode property properties category script international",
    flavors: ["pcre", "pcre2", "golang", "java", "rust"],
  },
  {
    token: raw`\p{...}`,
    title: "Unicode property",
    description: "Matches one character with that property: `\\p{Lu}` matches a capital letter.",
    links: [categoryList, categoryIntroduction],
    example: { regex: raw`\p{Lu}`, flags: "g", testString: "«Å»se and «Ø»re" },
    keywords: "unicode property properties category script accented foreign international",
    flavors: ["pcre", "pcre2", "golang", "java", "dotnet", "rust"],
  },
  {
    token: raw`\p{...}`,
    title: "Unicode property",
    description:
      "Matches one character with that property: `\\p{Lu}` matches a capital letter. Needs " +
      "the flag `/u` or `/v`.",
    links: [categoryList, categoryIntroduction],
    example: { regex: raw`\p{Lu}`, flags: "u", testString: "«Å»se" },
    keywords: "unicode property properties category script accented foreign international",
    flavors: ["javascript"],
  },
  {
    token: raw`\PX`,
    title: "Anything but a Unicode category",
    description:
      "Matches one character outside the category with that letter: `\\PL` matches anything " +
      "but a letter.",
    example: { regex: raw`\PL`, flags: "g", testString: "Åse«,»« »«7»" },
    keywords: "unicode negated property properties category except",
    flavors: ["pcre", "pcre2", "golang", "java", "rust"],
  },
  {
    token: raw`\P{...}`,
    title: "Anything but a Unicode property",
    description:
      "Matches one character without that property: `\\P{Lu}` matches anything but a capital " +
      "letter.",
    example: { regex: raw`\P{Lu}`, flags: "g", testString: "Å«s»«e»" },
    keywords: "unicode negated property properties category script except",
    flavors: ["pcre", "pcre2", "golang", "java", "dotnet", "rust"],
  },
  {
    token: raw`\P{...}`,
    title: "Anything but a Unicode property",
    description:
      "Matches one character without that property: `\\P{Lu}` matches anything but a capital " +
      "letter. Needs the flag `/u` or `/v`.",
    example: { regex: raw`\P{Lu}+`, flags: "u", testString: "Å«se»" },
    keywords: "unicode negated property properties category script except",
    flavors: ["javascript"],
  },
  {
    token: raw`\Q...\E`,
    title: "Text as it stands",
    description:
      "Matches everything in between as it stands: no character there has a special meaning.",
    example: { regex: raw`\Q1+1\E`, flags: "g", testString: "«1+1» is not 11" },
    keywords: "quote quoted literally verbatim escapes plain",
    flavors: ["pcre", "pcre2", "golang", "java"],
  },
  {
    ...textOfNamedGroup,
    token: raw`\k{name}`,
    example: { regex: raw`(?<x>\w)\k{x}`, flags: "g", testString: "a«1|p»«p»les and e«1|g»«g»s" },
    flavors: ["pcre", "pcre2"],
  },
  {
    ...textOfNamedGroup,
    token: raw`\k<name>`,
    example: { regex: raw`(?<x>\w)\k<x>`, flags: "g", testString: "a«1|p»«p»les and e«1|g»«g»s" },
    flavors: ["pcre", "pcre2", "javascript", "java", "dotnet"],
  },
  {
    ...textOfNamedGroup,
    token: raw`\k'name'`,
    example: { regex: raw`(?<x>\w)\k'x'`, flags: "g", testString: "a«1|p»«p»les and e«1|g»«g»s" },
    flavors: ["pcre", "pcre2", "dotnet"],
  },
  {
    token: raw`\gn`,
    title: "Same text as group n",
    description: [
      "Matches again what group n matched: `\\g1` repeats group 1.",
      "Write `\\g{1}` where a digit follows.",
    ],
    example: { regex: raw`(\w)\g1`, flags: "g", testString: "a«1|p»«p»les and e«1|g»«g»s" },
    keywords: "same again repeated numbered backreference backref",
    alsoCalled: ["Numeric Backreference"],
    flavors: ["pcre", "pcre2"],
  },
  {
    token: raw`\g{n}`,
    title: "Same text as group n",
    description: "Matches again what group n matched: `\\g{1}` repeats group 1.",
    example: { regex: raw`(\w)\g{1}`, flags: "g", testString: "a«1|p»«p»les and e«1|g»«g»s" },
    keywords: "same again repeated numbered backreference backref",
    alsoCalled: ["Numeric Backreference"],
    flavors: ["pcre", "pcre2"],
  },
  {
    token: raw`\g{-n}`,
    title: "Same text as an earlier group",
    description:
      "Matches again what a group before this place matched, counted backwards: `\\g{-1}` " +
      "means the last one.",
    example: { regex: raw`(\w)\g{-1}`, flags: "g", testString: "a«1|p»«p»les and e«1|g»«g»s" },
    keywords: "same again repeated relative previous backreference backref",
    alsoCalled: ["Numeric Backreference"],
    flavors: ["pcre", "pcre2"],
  },
  {
    ...patternOfNumberedGroup,
    token: raw`\g<n>`,
    example: { regex: raw`(\d\d)-\g<1>`, flags: "g", testString: "from «1|10»«-12» on" },
    flavors: ["pcre", "pcre2"],
  },
  {
    token: raw`\g<+n>`,
    title: "Pattern of a later group",
    description:
      "Runs the pattern of a group that comes later, counted forwards: `\\g<+1>` means the " +
      "next one.",
    example: { regex: raw`\g<+1>-(\d\d)`, flags: "g", testString: "from «10-»«1|12» on" },
    keywords: "subroutine call reuse pattern relative next",
    flavors: ["pcre", "pcre2"],
  },
  {
    ...patternOfNumberedGroup,
    token: raw`\g'n'`,
    example: { regex: raw`(\d\d)-\g'1'`, flags: "g", testString: "from «1|10»«-12» on" },
    flavors: ["pcre", "pcre2"],
  },
  {
    token: raw`\g'+n'`,
    title: "Pattern of a later group",
    description:
      "Runs the pattern of a group that comes later, counted forwards: `\\g'+1'` means the " +
      "next one.",
    example: { regex: raw`\g'+1'-(\d\d)`, flags: "g", testString: "from «10-»«1|12» on" },
    keywords: "subroutine call reuse pattern relative next",
    flavors: ["pcre", "pcre2"],
  },
  {
    ...textOfNamedGroup,
    token: raw`\g{letter}`,
    example: { regex: raw`(?<x>\w)\g{x}`, flags: "g", testString: "a«1|p»«p»les and e«1|g»«g»s" },
    flavors: ["pcre", "pcre2"],
  },
  {
    ...patternOfNamedGroup,
    token: raw`\g<letter>`,
    example: { regex: raw`(?<two>\d\d)-\g<two>`, flags: "g", testString: "from «1|10»«-12» on" },
    flavors: ["pcre", "pcre2"],
  },
  {
    ...patternOfNamedGroup,
    token: raw`\g'letter'`,
    example: { regex: raw`(?<two>\d\d)-\g'two'`, flags: "g", testString: "from «1|10»«-12» on" },
    flavors: ["pcre", "pcre2"],
  },
  {
    ...characterByCode,
    token: raw`\uYYYY`,
    description: "Matches the character with that code, written as 4 hexadecimal digits.",
    example: { regex: raw`caf\u00E9`, testString: "a «café»" },
    flavors: ["javascript", "python", "java", "dotnet"],
  },
  {
    ...characterByCode,
    token: raw`\uYYYY`,
    description: "Matches the character with that code, written as 4 hexadecimal digits.",
    example: { regex: raw`caf\u00E9`, testString: "a «café»" },
    flavors: ["rust"],
  },
  {
    token: raw`\xYY`,
    title: "Character by its short code",
    description: "Matches the character with that code, written as 2 hexadecimal digits.",
    links: [characterTable],
    example: { regex: raw`\x41`, testString: "Bed «A»" },
    keywords: "code point codepoint ascii hex hexadecimal escapes",
    flavors: allBut("posix_bre"),
  },
  {
    ...characterByCode,
    token: raw`\x{YYYY}`,
    description: "Matches the character with that code, written in hexadecimal digits.",
    example: { regex: raw`caf\x{E9}`, testString: "a «café»" },
    flavors: ["pcre", "pcre2", "golang", "java", "rust", "posix_ere"],
  },
  {
    ...characterByCode,
    token: raw`\u{YYYY}`,
    description: "Matches the character with that code, written in hexadecimal digits.",
    example: { regex: raw`caf\u{E9}`, testString: "a «café»" },
    flavors: ["rust"],
  },
  {
    token: raw`\UYYYYYYYY`,
    title: "Character by its long code",
    description: "Matches the character with that code, written as 8 hexadecimal digits.",
    links: [characterTable],
    example: { regex: raw`caf\U000000E9`, testString: "a «café»" },
    keywords: "code point codepoint unicode hex hexadecimal escapes",
    flavors: ["rust"],
  },
  {
    token: raw`\U{YY}`,
    title: "Character by its short code",
    description: "Matches the character with that code, written in hexadecimal digits.",
    links: [characterTable],
    example: { regex: raw`caf\U{E9}`, testString: "a «café»" },
    keywords: "code point codepoint unicode hex hexadecimal escapes",
    flavors: ["rust"],
  },
  {
    token: raw`\ddd`,
    title: "Character by its octal code",
    description:
      "Matches the character with that code, written in octal digits. Begin it with a 0.",
    links: [octalTable],
    example: { regex: raw`\041`, testString: "Yes«!»" },
    keywords: "code octal oct escapes",
    flavors: allBut("rust", "posix_bre"),
  },
  {
    token: raw`\cY`,
    title: "Control character",
    description:
      "Matches the character that the control key and that letter make: `\\cI` matches a tab.",
    links: [controlCharacters],
    example: { regex: raw`\cI`, testString: "a«\t»b" },
    keywords: "control ctrl key keyboard caret ^I",
    flavors: allBut("python", "golang", "rust", "posix_bre"),
  },
  {
    token: raw`[\b]`,
    title: "Backspace",
    description: "Matches a backspace. Outside brackets, `\\b` looks for the edge of a word.",
    keywords: "backspace bs 8 U+0008 u0008 ^H",
    flavors: ["pcre", "pcre2", "javascript", "python", "dotnet"],
  },
  {
    token: raw`\V`,
    title: "Anything but vertical whitespace",
    description: "Matches one character that does not end a line.",
    keywords: "nonvertical vertical negated except whitespaces",
    flavors: ["posix_ere"],
  },
  {
    token: raw`\l / \L`,
    title: "Small letter, or not",
    description: "`\\l` matches one lower-case letter, `\\L` any other character.",
    keywords: "lowercase small letters",
    flavors: ["posix_ere"],
  },
  {
    token: raw`\u / \U`,
    title: "Capital letter, or not",
    description: "`\\u` matches one upper-case letter, `\\U` any other character.",
    keywords: "uppercase capitals letters",
    flavors: ["posix_ere"],
  },
  {
    token: raw`\C`,
    title: "Any single character",
    description:
      "Matches any one character except a line break. With the flag `/s`, a line break too.",
    keywords: "any everything character",
    flavors: ["posix_ere"],
  },
  {
    token: raw`\X`,
    title: "Unicode grapheme cluster",
    description: "Matches what a reader sees as one character, with all its accents.",
    keywords: "grapheme cluster accents combining",
    flavors: ["posix_ere"],
  },
  {
    token: raw`\p{Letter} / \P{Nd}`,
    title: "Class by its name, or not",
    description:
      "`\\p{...}` matches one character of the class with that name, `\\P{...}` any other " +
      "character.",
    keywords: "unicode property properties category named",
    flavors: ["posix_ere"],
  },
  {
    token: "\\",
    title: "Escaped character",
    description: "Takes away the special meaning of the next character: `\\.` matches a dot.",
    example: { regex: raw`1\+1`, flags: "g", testString: "«1+1» is not 11" },
    keywords: "escape escaped backslash literal literally special",
    flavors: allBut("posix_bre"),
  },
];
