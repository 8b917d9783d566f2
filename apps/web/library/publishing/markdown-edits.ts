/** What takes the place of the selected text, and which part of that is selected then. */
export interface MarkdownEdit {
  text: string;
  start: number;
  end: number;
}

/** Makes the edit for a selected text, "" for none. */
export type EditMarkdown = (selected: string) => MarkdownEdit;

/** Puts marks around the text, which stays selected between them. */
export const wrap =
  (before: string, after = before): EditMarkdown =>
  (selected) => ({
    text: before + selected + after,
    start: before.length,
    end: before.length + selected.length,
  });

/** Puts a mark before each line; all of them are selected then. */
export const markLines =
  (getMark: (index: number) => string): EditMarkdown =>
  (selected) => {
    const text = selected
      .split("\n")
      .map((line, index) => getMark(index) + line)
      .join("\n");
    return { text, start: 0, end: text.length };
  };

/** Several lines are code by their indentation. */
export const markCode: EditMarkdown = (selected) =>
  selected.includes("\n") ? markLines(() => "    ")(selected) : wrap("`")(selected);

/** The address, which is still missing, is selected for typing. */
export const makeLink: EditMarkdown = (selected) => {
  const start = selected.length + "[](".length;
  return { text: `[${selected}](url)`, start, end: start + "url".length };
};
