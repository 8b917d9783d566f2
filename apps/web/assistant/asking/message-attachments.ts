import { createRandomKey } from "../../page/index.ts";
import type { RegexCheckSnapshot } from "../checks/check-records.ts";
import { getTestLabel, getTestStringLabel } from "../composer/example-labels.ts";
import type { AttachedKeys, MessageAttachments } from "../state/assistant-records.ts";

/** Copies the attached examples into the form in which a message keeps and sends them. */
export function buildMessageAttachments(
  { testStrings, tests }: RegexCheckSnapshot,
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
