import type { LayerEffect, TextLayer } from "../../store/pipeline/index.ts";
import { getUsualSeparator, replaceLines, splitLines, type TextLine } from "./text-lines.ts";

/** A text that a layer has made, and what it did for that. */
export interface Transformation {
  output: string;
  effect: LayerEffect | null;
}

/** Changes a text as a text layer says. */
export function transformText(input: string, layer: TextLayer): Transformation {
  switch (layer.operation) {
    case "trim-lines":
      return trimLines(input);
    case "unique-lines":
      return removeDuplicates(input);
    case "remove-empty-lines":
      return removeEmptyLines(input);
    case "sort-lines":
      return sortLines(input, layer.settings.direction);
    case "limit-lines":
      return limitLines(input, layer.settings);
    case "case-transform": {
      const isUpper = layer.settings.case === "uppercase";
      return { output: isUpper ? input.toUpperCase() : input.toLowerCase(), effect: null };
    }
    case "normalize-unicode":
      return { output: input.normalize(layer.settings.form), effect: null };
  }
}

function trimLines(input: string): Transformation {
  const lines = splitLines(input);
  const usualSeparator = getUsualSeparator(lines);
  let count = 0;
  const trimmed = lines.map((line): TextLine => {
    const text = line.text.trim();
    if (text === line.text) return line;
    count += 1;
    // Without a break, a last line of blanks would be gone.
    return { text, separator: line.separator || (text === "" ? usualSeparator : "") };
  });
  return { output: replaceLines(input, lines, trimmed), effect: { type: "trimmed", count } };
}

function removeEmptyLines(input: string): Transformation {
  const lines = splitLines(input);
  const kept = lines.filter(({ text }) => text !== "");
  const count = lines.length - kept.length;
  return { output: replaceLines(input, lines, kept), effect: { type: "removed", count } };
}

function removeDuplicates(input: string): Transformation {
  const lines = splitLines(input);
  const seen = new Set<string>();
  const kept = lines.filter(({ text }) => seen.size < seen.add(text).size);
  const count = lines.length - kept.length;
  return { output: replaceLines(input, lines, kept), effect: { type: "duplicates", count } };
}

/** Sorts by UTF-16 code units; lines of the same text keep their order, also when they descend. */
function sortLines(input: string, direction: "ascending" | "descending"): Transformation {
  const lines = splitLines(input).map(({ text, separator }) => ({
    // A copy: what only points into a long text takes three times as long to compare.
    text: [text.slice(0, 1), text.slice(1)].join(""),
    separator,
  }));
  const before = direction === "ascending" ? -1 : 1;
  const sorted = lines.toSorted((a, b) => {
    if (a.text < b.text) return before;
    return a.text === b.text ? 0 : -before;
  });
  const count = sorted.filter((line, index) => line !== lines[index]).length;
  return { output: replaceLines(input, lines, sorted), effect: { type: "reordered", count } };
}

function limitLines(
  input: string,
  { from, count }: { from: "first" | "last"; count: number },
): Transformation {
  const lines = splitLines(input);
  const kept = from === "first" ? lines.slice(0, count) : lines.slice(-count);
  const removed = lines.length - kept.length;
  return {
    output: replaceLines(input, lines, kept),
    effect: { type: "filtered", kept: kept.length, removed },
  };
}
