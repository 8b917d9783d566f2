/*
 * Lets the user choose a format and a filter for the unit test results and hands the export dialog
 * a function that writes them. The tests and results come from the store, while the two choices
 * live in this component and are gone when it unmounts. The filter is separate from that of the
 * test list, so a change here leaves the list as it is.
 */
import { t } from "@sievelab/translations";
import { useMemo, useState } from "react";
import { ExportDialog, type ExportFormat } from "../../exports/index.ts";
import { useAppSelector, useEditorCapability } from "../../store/index.ts";
import type { UnitTestFilter } from "../../store/unit-tests/index.ts";
import { Select } from "../../ui/index.ts";
import { exportUnitTestResults } from "./unit-test-export-text.ts";

/** Exports what came of the unit tests. */
export function UnitTestExporterDialogPopup() {
  const tests = useAppSelector(({ unitTests }) => unitTests.tests);
  const testResults = useAppSelector(({ unitTests }) => unitTests.testResults);
  const { status, message } = useEditorCapability("unit-test-result-export", "contextual");
  const [format, setFormat] = useState<ExportFormat>("JSON");
  const [filter, setFilter] = useState<UnitTestFilter>("all");
  // Null both when the capability is not available and when no result passes the filter. The
  // emptyMessage below tells the two apart: a message from the capability goes before the one
  // about the filter.
  const write = useMemo(
    () =>
      status === "available"
        ? exportUnitTestResults({ tests, testResults }, { format, filter })
        : null,
    [status, tests, testResults, format, filter],
  );
  return (
    <ExportDialog
      title={t("Export Unit Test Results")}
      filename="regex-unit-test-results"
      format={format}
      onFormatChange={setFormat}
      controls={
        <Select
          variant="ghost"
          aria-label={t("Results")}
          options={[
            { value: "all", label: t("All // unit tests") },
            { value: "pass", label: t("Passed only") },
            { value: "fail", label: t("Failed only") },
          ]}
          value={filter}
          onValueChange={setFilter}
        />
      }
      write={write}
      emptyMessage={message || t("No results match this filter.")}
      copyTooltip={t("Copy results")}
      downloadTooltip={t("Download results")}
    />
  );
}
