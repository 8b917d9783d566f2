/** One question to Java: what does the pattern find in the text, and what does the replacement make of it? */
export interface Case {
  readonly flags: number;
  readonly pattern: string;
  readonly text: string;
  readonly replacement: string;
}

/** Random numbers that are the same for the same seed. */
class Random {
  /**
   * A signed 32-bit integer that moves on with each draw, so one draw more or less changes what
   * comes after it for the same seed.
   */
  private state: number;

  constructor(seed: number) {
    this.state = seed | 0;
  }

  /** A whole number below `limit`. */
  below(limit: number): number {
    // `| 0` wraps the sum to 32 bits. As the step is odd, the state takes on all 2^32 values
    // before it repeats.
    this.state = (this.state + 0x6d2b79f5) | 0;
    // `Math.imul` keeps the exact low 32 bits of a product; a plain `*` would round them off for
    // large factors.
    let mixed = Math.imul(this.state ^ (this.state >>> 15), 1 | this.state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    // `>>> 0` makes the number unsigned; without it the remainder could be negative and no index.
    return ((mixed ^ (mixed >>> 14)) >>> 0) % limit;
  }

  pick<T>(choices: readonly T[]): T {
    return choices[this.below(choices.length)]!;
  }

  /** True once in `times` times. */
  once(times: number): boolean {
    return this.below(times) === 0;
  }
}

/** What patterns and texts are made of. */
interface Material {
  readonly chars: readonly string[];
  readonly atoms: readonly string[];
  readonly classItems: readonly string[];
  readonly text: readonly string[];
  readonly flags: readonly number[];
}

/**
 * Repeated entries are weights, here and in the lists below: "a" comes up in three of eight draws
 * for a text.
 */
const PLAIN: Material = {
  chars: ["a", "b", "c"],
  atoms: [".", "\\w", "\\d", "\\s", "\\S", "\\R", "1", " "],
  classItems: ["a", "b", "c", "a-b", "b-z", "\\w", "\\d", "1", "^", "-", " "],
  text: ["a", "a", "a", "b", "b", "c", "1", " "],
  flags: [0, 0, 0, 0, 2, 8, 32],
};

/**
 * The flags are the eight combinations of the bits 1, 8 and 32.
 */
const LINES: Material = {
  chars: ["a", "b", "\\n", "\\r"],
  atoms: [".", "\\s", "\\R", "\\v", "\\N{LINE FEED (LF)}", "\\u0085", "\\h"],
  classItems: ["a", "\\n", "\\r", "\\s", "\\v", "^"],
  text: ["a", "b", "\n", "\r", "\r\n", "\u0085", "\u2028", " "],
  flags: [0, 1, 8, 9, 32, 33, 40, 41],
};

const CASES: Material = {
  chars: ["k", "K", "s", "S", "i", "I", "\u00df", "\u00b5", "\u0130"],
  atoms: [
    ".",
    "\\w",
    "\\p{Lu}",
    "\\p{Ll}",
    "\\p{Lower}",
    "\\p{Upper}",
    "\\p{IsUppercase}",
    "\\p{L}",
  ],
  classItems: ["k", "S", "a-z", "A-Z", "h-j", "\\p{Lu}", "\u03bc", "\u0131", "\u212a"],
  text: [
    "k",
    "K",
    "\u212a",
    "s",
    "S",
    "\u017f",
    "i",
    "I",
    "\u0130",
    "\u0131",
    "\u00b5",
    "\u03bc",
    "\u00df",
  ],
  flags: [0, 2, 66, 66, 256, 258],
};

/**
 * A doubled backslash leaves an escape in the pattern for Java to read; a single one puts the
 * character itself there. Halves drawn one after the other can form a pair in the text.
 */
const WIDE: Material = {
  chars: ["a", "\ud83d\ude00", "\ud83d\ude01", "\\x{1F600}", "\\ud83d", "\\ude00"],
  atoms: [".", "\\w", "\\W", "\\X", "\\p{L}", "\\P{L}", "\\p{So}", "\\p{Cs}", "[^a]"],
  classItems: ["a", "\ud83d\ude00", "a-\ud83d\ude00", "\\ud83d\\ude01", "\\P{L}", "\\ude00"],
  text: [
    "a",
    "a",
    "b",
    "\ud83d\ude00",
    "\ud83d\ude00",
    "\ud83d\ude01",
    "\ud83d",
    "\ude00",
    "\u0301",
  ],
  flags: [0, 0, 32, 66],
};

const CLUSTERS: Material = {
  chars: ["a", "\u0301", "\u1100", "\ud83d\udc68", "\u200d"],
  atoms: ["\\X", "\\X", "\\b{g}", "\\b", "\\B", ".", "\\w"],
  classItems: ["a", "\u0301", "\\p{M}"],
  text: [
    "a",
    "\u0301",
    "\u0903",
    "\u0600",
    "\u1100",
    "\u1161",
    "\u11a8",
    "\uac00",
    "\uac01",
    "\u200d",
    "\ud83d\udc68",
    "\ud83c\uddea",
    "\ud83c\uddfa",
    "\ud83c\udffd",
    "\r",
    "\n",
    "_",
  ],
  flags: [0, 0, 256],
};

const MATERIALS = [PLAIN, PLAIN, PLAIN, PLAIN, PLAIN, PLAIN, LINES, LINES, CASES, WIDE, CLUSTERS];

const QUANTIFIERS = [
  "?",
  "*",
  "+",
  "*",
  "+",
  "{2}",
  "{0,1}",
  "{1,2}",
  "{2,}",
  "{0}",
  "{1,3}",
  "{2,3}",
];
const ANCHORS = ["^", "$", "\\b", "\\B", "\\A", "\\z", "\\Z", "\\G"];
/**
 * `item` closes each of these with one ")". None of them names a group.
 */
const OPENERS = [
  "(",
  "(",
  "(",
  "(?:",
  "(?:",
  "(?>",
  "(?=",
  "(?!",
  "(?<=",
  "(?<!",
  "(?i:",
  "(?s-m:",
];
/**
 * The template string yields `${n}`, a name that no generated group has. `$10` means group 10 or,
 * with fewer groups, group 1 and then a "0".
 */
const REPLACEMENTS = ["[$0]", "<$1>", "$2", "x", "", "$10", "\\$", `$${"{n}"}`, "$", "a\\", "$x"];

/** Patterns that mean something, over texts in which they find something now and then. */
export function generateCases(seed: number, count: number): Case[] {
  const random = new Random(seed);
  return Array.from({ length: count }, () => {
    const material = random.pick(MATERIALS);
    const pattern = alternatives(random, material, 3);
    // Counts pieces, from 0 to 9, not characters: "\r\n" is one piece.
    const length = random.below(10);
    let text = "";
    for (let index = 0; index < length; index++) text += random.pick(material.text);
    // The flags are drawn before the replacement because properties are evaluated in order;
    // swapping them changes the cases of a seed.
    return {
      flags: random.pick(material.flags),
      pattern,
      text,
      replacement: random.pick(REPLACEMENTS),
    };
  });
}

function alternatives(random: Random, material: Material, depth: number): string {
  let pattern = sequence(random, material, depth);
  // Each further alternative has a chance of one in four, so two or more follow in one of 16.
  while (random.once(4)) pattern += `|${sequence(random, material, depth)}`;
  return pattern;
}

function sequence(random: Random, material: Material, depth: number): string {
  let pattern = "";
  // Depth 3 is the outermost level, which gets one to four items; further in there are none to
  // three, so a group or an alternative can be empty.
  for (let left = random.below(4) + (depth === 3 ? 1 : 0); left > 0; left--) {
    pattern += item(random, material, depth);
    if (random.once(3)) pattern += random.pick(QUANTIFIERS) + random.pick(["", "", "", "?", "+"]);
  }
  return pattern;
}

function item(random: Random, material: Material, depth: number): string {
  const kind = random.below(20);
  // At depth 0 the numbers below 7 fall through to the next line, which ends the nesting: a single
  // character then comes up in 13 of 20 draws instead of 6.
  if (kind < 7 && depth > 0)
    return `${random.pick(OPENERS)}${alternatives(random, material, depth - 1)})`;
  if (kind < 13) return random.pick(material.chars);
  if (kind < 16) return random.pick(material.atoms);
  if (kind < 17) return `\\${random.pick([1, 1, 2, 3])}`;
  if (kind < 18) return random.pick(ANCHORS);
  return characterClass(random, material, 2);
}

function characterClass(random: Random, material: Material, depth: number): string {
  let body = random.once(4) ? "^" : "";
  for (let left = random.below(3) + 1; left > 0; left--) {
    body +=
      depth > 0 && random.once(4)
        ? characterClass(random, material, depth - 1)
        : random.pick(material.classItems);
    // `left` is above 1 while another item follows, so `&&` mostly stands between two items. One
    // behind the last item, as in `[ab&&]`, is a known difference and therefore rare.
    if (random.once(left > 1 ? 5 : 300)) body += "&&";
  }
  return `[${body}]`;
}
