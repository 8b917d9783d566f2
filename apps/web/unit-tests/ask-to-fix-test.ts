import { t } from "@sievelab/translations";
import type { AssistantLauncher } from "../connections/index.ts";

/** Prepares the question how a failing test can be made to pass. */
export function askToFixTest(launcher: AssistantLauncher, testKey: string): void {
  const prompt = t("Fix the regex so the attached unit test passes.");
  launcher.startConversation({ prompt, testKeys: [testKey] }, "unit-test");
}
