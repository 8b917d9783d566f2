import { RegexFlavor } from "@sievelab/regex-parser";
import type { TextKey } from "@sievelab/translations";

/**
 * One token of the reference, in the flavours where it means the same. Titles and descriptions are
 * keys of the translation catalogs; in a description, code stands between backticks.
 */
export interface QuickrefEntry {
  /** As a pattern or a replacement has it. */
  token: string;
  title: TextKey;
  /** One paragraph, or several. Its first sentence must answer alone. */
  description: TextKey | readonly TextKey[];
  /** A longer piece of code that belongs to the description. */
  code?: string;
  links?: readonly OutsideReference[];
  example?: QuickrefExample;
  /**
   * What people call it: single words between blanks, in English. A word of a question that equals
   * one of them is enough to find the entry, so a word that many entries share stands here in
   * another form ("characters", not "character"), which only the start of a word finds.
   */
  keywords: string;
  flavors: readonly RegexFlavor[];
  /** It is one of the frequently used tokens. */
  basic?: true;
}

export interface OutsideReference {
  /** The address itself when left out. */
  text?: TextKey;
  address: string;
}

export interface QuickrefExample {
  /** Without it the text alone is the example. */
  regex?: string;
  flags?: string;
  /** What the pattern finds stands between marks, as `readMarkedText` reads them. */
  testString: string;
  /** Says what to look at, where the marks alone do not. */
  note?: TextKey;
}

export const everyFlavor: readonly RegexFlavor[] = Object.values(RegexFlavor);

export function allBut(...missing: RegexFlavor[]): RegexFlavor[] {
  return everyFlavor.filter((flavor) => !missing.includes(flavor));
}
