/**
 * Lines of a program. A list within the list stands one level deeper; false and null leave a line out. A
 * line may hold line breaks of its own, behind which no indentation stands.
 */
export type CodeLines = readonly (string | false | null | CodeLines)[];

/** Lines that stand in the program only when something holds. */
export function when(condition: boolean, ...lines: CodeLines): CodeLines {
  return condition ? lines : [];
}

/** Writes a program. Every line ends with a line feed, and an empty one keeps its indentation. */
export function writeCode(lines: CodeLines, indentWidth = 4, indentation = ""): string {
  return lines
    .map((line) => {
      if (line === false || line === null) return "";
      if (typeof line === "string") return `${indentation}${line}\n`;
      return writeCode(line, indentWidth, indentation + " ".repeat(indentWidth));
    })
    .join("");
}
