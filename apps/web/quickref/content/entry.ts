import { REGEX_FLAVORS, type RegexFlavor } from "@sievelab/regex-parser";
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
  description: Description;
  /** What holds instead in some of the flavours. */
  descriptionIn?: readonly { flavors: readonly RegexFlavor[]; description: Description }[];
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
  /** Further names, which the search knows in every language. */
  alsoCalled?: readonly TextKey[];
  flavors: readonly RegexFlavor[];
  /** It is one of the frequently used tokens. */
  basic?: true;
}

type Description = TextKey | readonly TextKey[];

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

export const everyFlavor: readonly RegexFlavor[] = REGEX_FLAVORS;

export function allBut(...missing: RegexFlavor[]): RegexFlavor[] {
  return everyFlavor.filter((flavor) => !missing.includes(flavor));
}

/** The paragraphs that describe an entry to users of a flavour. */
export function getParagraphs(
  { description, descriptionIn }: QuickrefEntry,
  flavor: RegexFlavor,
): readonly TextKey[] {
  const own = descriptionIn?.find(({ flavors }) => flavors.includes(flavor));
  const paragraphs = own?.description ?? description;
  return typeof paragraphs === "string" ? [paragraphs] : paragraphs;
}
