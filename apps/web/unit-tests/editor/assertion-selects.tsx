import type { GroupTable } from "@sievelab/regex-parser";
import { t } from "@sievelab/translations";
import { useDeferredValue, useMemo } from "react";
import { selectCaptureGroupInfo, useAppSelector } from "../../store/index.ts";
import { Select, type SelectOption } from "../../ui/index.ts";
import {
  getAssertionOptions,
  getCriteriaLabel,
  getTargetLabel,
  type TestCriteria,
  type TestTarget,
} from "../assertions.ts";

/** Offers the groups that can take part in a match; the current one also when it is gone. */
function getTargetOptions(
  current: TestTarget,
  groupNames: GroupTable,
  definedGroups: readonly number[],
): SelectOption<TestTarget>[] {
  const groups = Object.keys(groupNames)
    .map(Number)
    .filter((group) => !definedGroups.includes(group));
  const targets: TestTarget[] = ["regex", "full-match", ...groups];
  const options = targets.map((value) => ({ value, label: getTargetLabel(value, groupNames) }));
  return targets.includes(current)
    ? options
    : [...options, { value: current, label: t("capture group {1} (unavailable)", current) }];
}

interface TargetSelectProps {
  currentTarget: TestTarget;
  onChange: (target: TestTarget) => void;
}

/** Chooses what a test looks at. */
export function TargetSelect({ currentTarget, onChange }: TargetSelectProps) {
  const { subpatternByNumber, definedSubpatterns } = useAppSelector(selectCaptureGroupInfo);
  // The option of a group that is gone leaves after another one was chosen: a select that loses the
  // chosen option in the same breath falls back to its first value.
  const offeredTarget = useDeferredValue(currentTarget);
  const options = useMemo(
    () => getTargetOptions(offeredTarget, subpatternByNumber, definedSubpatterns),
    [offeredTarget, subpatternByNumber, definedSubpatterns],
  );
  return (
    <Select
      aria-label={t("Assertion target")}
      options={options}
      value={currentTarget}
      onValueChange={onChange}
    />
  );
}

interface CriteriaSelectProps {
  currentTarget: TestTarget;
  currentCriteria: TestCriteria;
  onChange: (criteria: TestCriteria) => void;
}

/** Chooses what is asked of it. */
export function CriteriaSelect({ currentTarget, currentCriteria, onChange }: CriteriaSelectProps) {
  return (
    <Select
      aria-label={t("Assertion")}
      options={getAssertionOptions(currentTarget).map((value) => ({
        value,
        label: getCriteriaLabel(value),
      }))}
      value={currentCriteria}
      onValueChange={onChange}
    />
  );
}
