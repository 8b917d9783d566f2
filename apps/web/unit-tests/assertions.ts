import type { GroupTable } from "@sievelab/regex-parser";
import type { UnitTest } from "@sievelab/schemas";
import { type TextKey, t } from "@sievelab/translations";

export type TestTarget = UnitTest["target"];
export type TestCriteria = UnitTest["criteria"];

type PickAssertion<Test> = Test extends UnitTest ? Pick<Test, "target" | "criteria"> : never;
/** What a test looks at, with a criterion that fits it. */
type Assertion = PickAssertion<UnitTest>;

const regexCriteria = ["DOES_MATCH", "DOES_NOT_MATCH"] as const;
const textCriteria = ["STARTS_WITH", "ENDS_WITH", "CONTAINS", "EQUALS"] as const;
const groupCriteria = [...textCriteria, "IS_NULL"] as const;

const criteriaLabels: Record<TestCriteria, TextKey> = {
  DOES_MATCH: "does match",
  DOES_NOT_MATCH: "does not match",
  STARTS_WITH: "starts with",
  ENDS_WITH: "ends with",
  CONTAINS: "contains",
  EQUALS: "equals",
  IS_NULL: "is null",
};

/** The criteria that can be asked of a target. */
export function getAssertionOptions(target: TestTarget): readonly TestCriteria[] {
  if (target === "regex") return regexCriteria;
  return target === "full-match" ? textCriteria : groupCriteria;
}

/** Takes the first of the wanted criteria that the target has, or else the target's own first one. */
export function createAssertion(target: TestTarget, wanted: readonly TestCriteria[]): Assertion {
  const choose = <Offered extends TestCriteria>(options: readonly [Offered, ...Offered[]]) =>
    wanted.flatMap((criteria) => options.filter((option) => option === criteria))[0] ?? options[0];
  if (target === "regex") return { target, criteria: choose(regexCriteria) };
  if (target === "full-match") return { target, criteria: choose(textCriteria) };
  return { target, criteria: choose(groupCriteria) };
}

/** Whether a test compares a text with its own. */
export function comparesText({ target, criteria }: Pick<UnitTest, "target" | "criteria">): boolean {
  return target !== "regex" && criteria !== "IS_NULL";
}

export function getCriteriaLabel(criteria: TestCriteria): string {
  return t(criteriaLabels[criteria]);
}

/** The name of a group that has one besides its number. */
export function getGroupName(groupNames: GroupTable, groupNumber: number): string | null {
  const name = groupNames[groupNumber];
  return typeof name === "string" && name !== String(groupNumber) ? name : null;
}

export function getTargetLabel(target: TestTarget, groupNames: GroupTable): string {
  if (target === "regex") return t("regex");
  if (target === "full-match") return t("full match");
  const name = getGroupName(groupNames, target);
  return name === null
    ? t("capture group {1}", target)
    : t("capture group {1} ({2})", target, name);
}
