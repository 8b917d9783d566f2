import { type RegexData, unitTestSchema } from "@sievelab/schemas";
import { ASSISTANT_LIMITS } from "@sievelab/shared";
import { HTTPException } from "hono/http-exception";
import * as v from "valibot";
import { createSecret } from "../secrets.ts";
import { cutAt, flagsSchema, given, listOf, textSchema } from "./answer-members.ts";
import { readAnswerText } from "./answer-text.ts";
import { fitRegex, fitReplacement } from "./written-pattern.ts";

const testStringTextSchema = v.pipe(textSchema, v.maxLength(ASSISTANT_LIMITS.attachmentCharacters));

const testStringSchema = v.union([
  v.object({ name: given(cutAt(ASSISTANT_LIMITS.nameLength)), value: testStringTextSchema }),
  v.pipe(
    testStringTextSchema,
    v.transform((value) => ({ value })),
  ),
]);

/** A unit test; what it leaves open follows from its criteria. */
const testSchema = v.pipe(
  v.object({
    description: given(cutAt(ASSISTANT_LIMITS.testDescriptionLength)),
    testString: textSchema,
    target: v.optional(v.unknown()),
    criteria: v.string(),
    compareString: given(textSchema),
  }),
  v.transform(({ description = null, testString, target, criteria, compareString }) => {
    const isOfPattern = criteria.startsWith("DOES_");
    const comparesNothing = isOfPattern || criteria === "IS_NULL";
    return {
      ...{ description, testString, criteria },
      target: readTarget(target, isOfPattern ? "regex" : "full-match"),
      compareString: comparesNothing ? "" : compareString,
    };
  }),
  unitTestSchema,
);

/** A group's number, or what the criteria speak of when there is none; group 0 is the whole match. */
function readTarget(target: unknown, whole: "regex" | "full-match"): unknown {
  const group = Number(target ?? 0);
  return group === 0 || target === "regex" || target === "full-match" ? whole : group;
}

const answerSchema = v.object({
  message: given(textSchema),
  regex: given(v.pipe(v.string(), v.maxLength(ASSISTANT_LIMITS.regexLength))),
  flags: given(flagsSchema),
  replacement: given(v.pipe(textSchema, v.maxLength(ASSISTANT_LIMITS.substitutionLength))),
  operation: given(v.picklist(["match", "substitution", "extraction", "unit-tests"])),
  tests: listOf(testSchema, ASSISTANT_LIMITS.testCount),
  testStrings: listOf(testStringSchema, ASSISTANT_LIMITS.testStringCount),
});

/** What a model proposes for a pattern, as it fits into the place of the present one. */
export function readRegexAnswer(text: string, present: RegexData) {
  const written = readAnswerText(text) ?? {};
  const answer = v.parse(answerSchema, written);
  const { message = "", regex, flags, replacement, operation, tests, testStrings } = answer;
  // Who writes an empty pattern means by every empty text what stays as it is.
  const proposal = regex !== "" && {
    ...fitRegex({ regex, flags }, present),
    ...(replacement !== undefined && { replacement: fitReplacement(replacement, present.flavor) }),
  };
  const proposed = Object.keys(proposal).length + tests.length + testStrings.length;
  if (message === "" && proposed === 0) throw new HTTPException(502);
  return {
    ...{ message, ...proposal, operation, testStrings },
    tests: tests.map((test) => ({ ...test, id: createSecret() })),
    unread: proposalMembers.filter(
      (name) => written[name] && !isWhole(written[name], answer[name]),
    ),
  };
}

const proposalMembers = ["regex", "flags", "replacement", "tests", "testStrings"] as const;

/** Tells whether a member could be read, of a list all items. */
const isWhole = (written: unknown, read: unknown) =>
  Array.isArray(read)
    ? Array.isArray(written) && written.length === read.length
    : read !== undefined;
