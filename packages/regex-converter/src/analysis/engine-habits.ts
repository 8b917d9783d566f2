import type { RegexFlavor } from "@sievelab/regex-parser";

/** What engines do each in its own way where the same pattern means the same. */
const habits = {
  /** Of several ways through a pattern they take the longest. */
  takesLongest: ["posix_ere", "posix_bre"],
  /** A group in a repetition loses its text when a round passes it by, and no text counts as an empty one. */
  forgetsGroups: ["javascript"],
  /** A repetition ends without the round that takes nothing. */
  dropsEmptyRounds: ["javascript", "golang", "rust", "posix_ere", "posix_bre"],
  /** A round that takes nothing is tried again in another way. */
  avoidsEmptyRounds: ["javascript"],
  /** A reference to a group without a text matches nothing, and does not fail. */
  takesUnsetForEmpty: ["javascript", "posix_ere", "posix_bre"],
  /** Ignoring case, they know a small and a capital form of each letter, and no others. */
  knowsTwoCases: ["dotnet"],
  /** Ignoring case, they ignore it at both ends of a range before they fill it. */
  foldsEndsOfRanges: ["posix_ere", "posix_bre"],
  /** Ignoring case, they compare a reference letter by letter, each in its small form. */
  comparesSmallLetters: ["python", "dotnet"],
  /** Ignoring case, they still tell capitals from small letters where a property asks for them. */
  keepsCaseOfProperties: ["pcre"],
  /** Lookbehinds count a character beyond U+FFFF twice, and miss what stands before it. */
  countsHalvesBehind: ["java"],
  /** Behind a match of nothing they look for one with text in the same place. */
  triesAgainWithText: ["pcre", "pcre2", "python"],
  /** Right behind a match they find no other one that matches nothing. */
  skipsNothingBehindText: ["golang", "rust", "posix_ere", "posix_bre"],
  /** Lookbehinds go from right to left. */
  looksBackwards: ["javascript", "dotnet"],
  /** A group keeps what it has matched in an assertion or atomic group that was of no use in the end. */
  keepsStrayGroups: ["java"],
  /** What a called group has matched is never tried in another way, nor is a group that refers to itself. */
  sealsCalls: ["pcre"],
  /** A verb in an assertion or a condition steers what is around it in another way. */
  hasOwnVerbs: ["pcre"],
  /** An assertion is repeated in another way. */
  hasOwnAssertions: ["pcre"],
  /** Many characters that have a script by now count among those without one, and some make other graphemes. */
  knowsOldUnicode: ["pcre"],
  /** A group at the start that switches flags a or u is looked for by the flags of the whole pattern. */
  searchesByFirstFlags: ["python"],
  /** Properties hold nothing beyond U+FFFF. */
  missesWideMembers: ["dotnet"],
  /** A match must begin with a character that can stand behind the lookahead at the pattern's start. */
  startsBehindLookahead: ["pcre"],
  /** A repeated class of nearly everything goes on where the class behind it should match. */
  outrunsClasses: ["pcre"],
  /** Ampersands intersect in ways of their own where there are three, or blanks between them. */
  joinsAmpersands: ["java"],
  /** The category of other characters leaves out those that are not assigned. */
  knowsAssignedOnly: ["golang"],
  /** Of two changes of case in a row, a replacement's next character follows the second one only. */
  dropsFirstCaseChange: ["posix_ere", "posix_bre"],
  /** All ways are tried at once, so that none is slow. */
  triesAllAtOnce: ["golang", "rust", "posix_ere", "posix_bre"],
} as const satisfies Record<string, readonly RegexFlavor[]>;

export type Habit = keyof typeof habits;

export function hasHabit(flavor: RegexFlavor, habit: Habit): boolean {
  const flavors: readonly RegexFlavor[] = habits[habit];
  return flavors.includes(flavor);
}

export function differIn(habit: Habit, a: RegexFlavor, b: RegexFlavor): boolean {
  return hasHabit(a, habit) !== hasHabit(b, habit);
}
