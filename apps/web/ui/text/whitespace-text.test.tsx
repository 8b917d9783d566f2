/*
 * Renders WhitespaceText to static markup under a chosen environment, then reduces the markup to a
 * short readable form or counts its spans.
 */
import { renderToStaticMarkup } from "react-dom/server";
import { expect, test } from "vitest";
import { type UiEnvironment, UiEnvironmentProvider, useUiEnvironment } from "../ui-environment.tsx";
import type { WhitespaceMode } from "./whitespace-runs.ts";
import { WhitespaceText } from "./whitespace-text.tsx";

function Environment({
  children,
  ...given
}: Partial<UiEnvironment> & { children: React.ReactNode }) {
  // What is given comes last, so it overrides the surrounding environment.
  const value = { ...useUiEnvironment(), ...given };
  return <UiEnvironmentProvider value={value}>{children}</UiEnvironmentProvider>;
}

/** The text as it is read: in place of a marked character its sign, in brackets. */
function read(text: string, mode: WhitespaceMode, displayWhitespace = true): string {
  // Signs in data-content must become brackets before the second replacement strips the remaining
  // tags. A line break sign drawn as text has no data-content and stays bare.
  return renderToStaticMarkup(
    <Environment displayWhitespace={displayWhitespace}>
      <WhitespaceText minimal text={text} mode={mode} />
    </Environment>,
  )
    .replace(/<span[^>]* data-content="([^"]*)">(?:<span>.<\/span>|\n)<\/span>/gsu, "[$1]")
    .replace(/<[^>]+>/g, "");
}

test.each([
  ["a\u0000b", "standard", true, "a[NUL]b"],
  ["\u200b\b\u007f", "standard", true, "[U+200B][BKSP][U+007F]"],
  ["a\r\nb", "standard", true, "a[CR][↵]b"],
  ["a\r\nb", "remove-newlines", true, "a[CR]↵b"],
  ["a\tb\n\u0000", "only-remove-newlines", true, "a\tb↵\u0000"],
  ["a\tb\n\u0000", "standard", false, "a\tb\n\u0000"],
  ["a\tb\nc", "remove-newlines", false, "a\tb↵c"],
] as const)("%j is read in mode %s, whitespace shown: %s", (text, mode, displayed, expected) => {
  expect(read(text, mode, displayed)).toBe(expected);
});

test("a text with too many marks is shown plain", () => {
  // Splitting yields one piece more than there are spans, and the outer span is no mark: hence
  // minus 2.
  const marks = (runs: number) =>
    renderToStaticMarkup(<WhitespaceText text={"a\t".repeat(runs)} />).split("<span").length - 2;
  // 1499 tabs give 2999 pieces, and (2999 + 1) / 2 = 1500 just meets the limit; one more tab gives
  // 1501.
  expect(marks(1499)).toBe(1499);
  expect(marks(1500)).toBe(0);
});
