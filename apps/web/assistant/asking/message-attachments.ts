import type { TestString, UnitTest } from "@sievelab/schemas";
import { createRandomKey } from "../../page/index.ts";
import { createSelector, type RootState } from "../../store/index.ts";
import { getTestLabel, getTestStringLabel } from "../composer/example-labels.ts";
import type { AttachedKeys, MessageAttachments } from "../state/assistant-records.ts";
import { selectAssistant, selectAssistantMode } from "../state/assistant-selectors.ts";

/** Copies the attached examples into the form in which a message keeps and sends them. */
function copyExamples(
  testStrings: readonly TestString[],
  tests: readonly UnitTest[],
  attached: AttachedKeys,
): Pick<MessageAttachments, "testStrings" | "tests"> {
  return {
    testStrings: testStrings.flatMap(({ key, name, value }, index) => {
      if (!attached.testStrings.includes(key)) return [];
      const attachment = {
        id: createRandomKey(),
        name: getTestStringLabel({ name }, index),
        value: value ?? "",
      };
      return [{ sourceKey: key, attachment }];
    }),
    tests: tests.flatMap(({ key, ...test }, index) => {
      if (!attached.tests.includes(key)) return [];
      const description = getTestLabel(test, index);
      return [{ sourceKey: key, attachment: { ...test, description, id: createRandomKey() } }];
    }),
  };
}

/**
 * What the next message carries: the composer shows this record, the message is sent with it. The examples
 * of a pattern stay where they are while the assistant works on the pipeline, and the other way round.
 */
export const selectMessageAttachments = createSelector(
  [
    selectAssistantMode,
    (state: RootState) => selectAssistant(state).selections,
    (state: RootState) => selectAssistant(state).pipeline.expectedOutput,
    (state: RootState) => selectAssistant(state).regex.attachments,
    ({ regexEditor }: RootState) => regexEditor.testStrings,
    ({ unitTests }: RootState) => unitTests.tests,
  ],
  (mode, selections, expectedOutput, attached, testStrings, tests): MessageAttachments =>
    mode === "pipeline"
      ? { selections, expectedOutput, testStrings: [], tests: [] }
      : { selections, expectedOutput: null, ...copyExamples(testStrings, tests, attached) },
);
