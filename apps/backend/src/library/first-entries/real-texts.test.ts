/*
 * Tries chosen entries on harder texts than their own samples: Windows line ends, sad faces,
 * numbers inside dates and links. Each case names an entry by its title, and `run` sends the text
 * through its layers or its engine.
 */
import { openEngine } from "@sievelab/engines/open-engine";
import { expect, test } from "vitest";
import { firstEntries } from "./first-entries.ts";
import { runLayers } from "./run-layers.fixture.ts";

async function run(title: string, input: string): Promise<string> {
  // A title that no entry has makes `find` return undefined, and taking it apart then throws, so a
  // renamed entry fails here at once.
  const { workspace } = firstEntries.find((entry) => entry.title === title)!;
  if (workspace.editorMode === "text-pipeline") return runLayers(workspace.layers, input);
  const { regex, flags, delimiter, flavor, substitution, extraction } = workspace;
  const extractionMode = workspace.editorMode === "extraction";
  // Entries in match mode have an empty substitution, so what they find is deleted. That is how
  // the case for comments can compare a text.
  const substString = extractionMode ? extraction : substitution;
  const payload = { regex, flags, delimiter, testString: input, substString };
  return (await openEngine(flavor)).substitute(payload, { flavor, extractionMode }).result;
}

/**
 * The number doubles as the seconds behind a written 0, so it must have one digit: cue 4 runs from
 * 00:00:04,000 to 00:00:04,900.
 */
const cue = (number: number, text: string, end = "") =>
  `${number}\n00:00:0${number},000 --> 00:00:0${number},900${end}\n${text}\n\n`;

const separators = "Thousands separators, decimals left alone";

test.each([
  [
    "Clean up subtitles",
    cue(1, "She left me :(") +
      cue(2, "This was said.") +
      cue(3, "So was this.") +
      cue(4, "(laughs) Bye :)"),
    "She left me :(\nThis was said.\nSo was this.\nBye :)\n",
  ],
  [
    "Clean up subtitles",
    cue(1, "(a door\ncloses) <i>Who?</i>", "  X1:10") + cue(2, "{\\an8}[Bob] Me."),
    "Who?\nMe.\n",
  ],
  [separators, "2026-03-14 https://example.org/1234567 a/b/12345", ""],
  [separators, "1234567,89 3,14159 0301234567 10:30:12345 1.234.567,89", ""],
  [
    separators,
    "$1234567.5 -1000000 (12345) 10000: 10000€.",
    "$1,234,567.5 -1,000,000 (12,345) 10,000: 10,000€.",
  ],
  [
    "Comments, but not in strings",
    "get(`https://a.example/b`); // here\nb();",
    "get(`https://a.example/b`); \nb();",
  ],
  [
    "Table of contents of a markdown text",
    "# From C to C#\n## F# ##\r\n",
    "# From C to C#\n## F#\n",
  ],
  [
    "Last name first",
    "Ada Lovelace \r\nHopper, Grace\r\nBo Li\t\n",
    "Lovelace, Ada\r\nHopper, Grace\r\nLi, Bo\n",
  ],
  [
    "Who tried to log in",
    "Failed password for invalid user from 10.0.0.1 from 10.0.0.7 port 4 ssh2\n",
    "10.0.0.7\n",
  ],
])("%s: %j", async (title, input, output) => {
  // An empty output in the table means that the text must come back unchanged.
  expect(await run(title, input)).toBe(output || input);
});
