import type { UnitTest } from "@sievelab/schemas";
import { t } from "@sievelab/translations";

/** What the interface calls a test: its description, else its place in the list, from 0. */
export function getTestName({ description }: UnitTest, position: number): string {
  return description?.trim() || t("Test {1}", position + 1);
}
