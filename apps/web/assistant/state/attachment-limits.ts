/*
 * Checks attachments against the shared limits and words the message for the first one broken. The
 * counts are checked before the total length, so too many selections are reported even if their
 * text is too long as well. Reaching a limit exactly is allowed.
 */
import type { AssistantSelection, TestString, UnitTest } from "@sievelab/schemas";
import { ASSISTANT_LIMITS } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { createNumberFormatter } from "../../page/index.ts";

/**
 * What is left out counts as nothing attached.
 */
interface Attachments {
  selections?: readonly AssistantSelection[];
  testStrings?: readonly TestString[];
  tests?: readonly UnitTest[];
  expectedOutput?: string | null;
}

/** Tells which limit the attachments break first; null when they may be sent. */
function findBrokenLimit({
  selections = [],
  testStrings = [],
  tests = [],
  expectedOutput = null,
}: Attachments) {
  if (selections.length > ASSISTANT_LIMITS.selectionCount) return "selections";
  if (testStrings.length > ASSISTANT_LIMITS.testStringCount) return "testStrings";
  if (tests.length > ASSISTANT_LIMITS.testCount) return "tests";
  // A test adds both its strings, and a test string without a value adds nothing.
  const texts = [
    ...selections.map(({ input }) => input),
    ...testStrings.map(({ value }) => value ?? ""),
    ...tests.flatMap(({ testString, compareString }) => [testString, compareString]),
    expectedOutput ?? "",
  ];
  // Counts UTF-16 units, so most emoji count as two or more. Texts of 5, 0 and 7 units make 12.
  const length = texts.reduce((sum, text) => sum + text.length, 0);
  return length > ASSISTANT_LIMITS.attachmentCharacters ? "length" : null;
}

/** Says why the attachments cannot be sent; null when they can. */
export function getAttachmentLimitMessage(attachments: Attachments): string | null {
  const format = createNumberFormatter();
  // The cases cover each result of `findBrokenLimit`; a new limit there needs its message here.
  switch (findBrokenLimit(attachments)) {
    case "length":
      return t(
        "Attachments can contain up to {1} characters in total, including nearby and expected text. Shorten or remove an attachment.",
        format(ASSISTANT_LIMITS.attachmentCharacters),
      );
    case "selections":
      return t("Attach up to {1} selections.", format(ASSISTANT_LIMITS.selectionCount));
    case "testStrings":
      return t("Attach up to {1} test strings.", format(ASSISTANT_LIMITS.testStringCount));
    case "tests":
      return t("Choose up to {1} unit tests to attach.", format(ASSISTANT_LIMITS.testCount));
    case null:
      return null;
  }
}
