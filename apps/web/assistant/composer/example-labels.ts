import type { TestString, UnitTest } from "@sievelab/schemas";
import { t } from "@sievelab/translations";

/** Names a test string by its place in the editor, from 0, when it has no name. */
export const getTestStringLabel = ({ name }: Pick<TestString, "name">, index: number): string =>
  name || t("Input {1}", index + 1);

/** Names a unit test by its place when it has no description. */
export const getTestLabel = (
  { description }: Pick<UnitTest, "description">,
  index: number,
): string => description || t("Test {1}", index + 1);
