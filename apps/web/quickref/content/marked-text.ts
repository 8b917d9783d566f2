/** A piece of an example's text, up to where a match or a group starts or ends. */
export interface TextRun {
  text: string;
  /** The innermost group that it belongs to, 0 for the match alone; null outside matches. */
  group: number | null;
}

/**
 * Cuts a text at its marks: «…» is a part of a match, «1|…» one within group 1, and «» the place of
 * an empty match.
 */
export function readMarkedText(text: string): TextRun[] {
  // The groups of the pattern make `split` keep the number and the text of each mark.
  const pieces = text.split(/«(?:(\d)\|)?([^»]*)»/);
  const runs: TextRun[] = [];
  for (let index = 0; index < pieces.length; index += 3) {
    const [plain = "", group = "0", marked] = pieces.slice(index, index + 3);
    if (plain) runs.push({ text: plain, group: null });
    if (marked !== undefined) runs.push({ text: marked, group: Number(group) });
  }
  return runs;
}

/** The text without its marks. */
export function getPlainText(text: string): string {
  return readMarkedText(text)
    .map((run) => run.text)
    .join("");
}
