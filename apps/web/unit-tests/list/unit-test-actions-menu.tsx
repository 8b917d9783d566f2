/*
 * Draws the menu for the whole list of tests and keeps the test runner mounted along with its
 * button. Running and cancelling go to the runner hook; the filter and the opened rows are changed
 * by dispatching to the store, from which the list reads them. Code generation, export and
 * settings live in dialogs elsewhere, which are opened through their handles. What two
 * capabilities allow decides whether their items are left out, greyed or usable.
 */
import { Menu } from "@base-ui/react/menu";
import { type TextKey, t } from "@sievelab/translations";
import {
  BookOpenText,
  ChevronsDownUp,
  ChevronsUpDown,
  CodeXml,
  Download,
  Ellipsis,
  Play,
  Settings,
  Square,
} from "lucide-react";
import type { Ref } from "react";
import {
  settingsDialogHandle,
  unitTestCodeGeneratorDialogHandle,
} from "../../connections/index.ts";
import { OutsideLink } from "../../frame/index.ts";
import { UNIT_TESTS_DOCS_URL } from "../../page/index.ts";
import { ShortcutHint, shortcuts } from "../../shortcuts/index.ts";
import { useAppDispatch, useAppSelector, useEditorCapability } from "../../store/index.ts";
import {
  type UnitTestFilter,
  unitTestDetailsChanged,
  unitTestFilterChanged,
} from "../../store/unit-tests/index.ts";
import {
  IconButton,
  MenuItem,
  MenuPopup,
  MenuRadioGroup,
  MenuRadioItem,
  MenuSeparator,
} from "../../ui/index.ts";
import { unitTestExporterTool } from "../export/unit-test-exporter-tool.tsx";
import { useUnitTestRunner } from "../running/use-unit-test-runner.ts";

/**
 * The order here is the order of the radio items. The same array is used to check a chosen value
 * before it goes to the store, so a filter that is missing here can be neither seen nor chosen.
 */
const filters: readonly { value: UnitTestFilter; label: TextKey }[] = [
  { value: "all", label: "Show all tests" },
  { value: "pass", label: "Show only passed tests" },
  { value: "fail", label: "Show only failed tests" },
];

/** What can be done with all tests. The tests run while its button is in the page, open or not. */
export function UnitTestActionsMenu({ triggerRef }: { triggerRef: Ref<HTMLButtonElement> }) {
  const dispatch = useAppDispatch();
  const { canRun, running, runTests, cancelTesting } = useUnitTestRunner();
  // Needed for expanding all: the keys of all tests are sent, also of those that the filter hides
  // at the moment, so they are open when the filter is cleared. Collapsing sends an empty list
  // instead.
  const tests = useAppSelector(({ unitTests }) => unitTests.tests);
  const testFilter = useAppSelector(({ unitTests }) => unitTests.testFilter);
  // For this and the next one, "hidden" leaves the item out and "disabled" shows it greyed. The
  // separator after them is drawn only if at least one is shown, as two separators would otherwise
  // meet.
  const generator = useEditorCapability("unit-test-code-generator");
  const exporter = useEditorCapability("unit-test-result-export");
  return (
    <Menu.Root>
      <Menu.Trigger
        ref={triggerRef}
        render={<IconButton variant="ghost" icon={Ellipsis} tooltip={t("Unit test actions")} />}
      />
      <MenuPopup align="end">
        {running ? (
          <MenuItem icon={Square} onClick={cancelTesting}>
            {t("Cancel tests")}
          </MenuItem>
        ) : (
          <MenuItem
            icon={Play}
            disabled={!canRun}
            endAdornment={<ShortcutHint shortcut={shortcuts.runUnitTests} />}
            onClick={runTests}
          >
            {t("Run tests")}
          </MenuItem>
        )}
        <MenuSeparator />
        {generator.status !== "hidden" && (
          <MenuItem
            icon={CodeXml}
            disabled={generator.status === "disabled"}
            onClick={() => unitTestCodeGeneratorDialogHandle.open(null)}
          >
            {t("Generate test code")}
          </MenuItem>
        )}
        {exporter.status !== "hidden" && (
          <MenuItem
            icon={Download}
            disabled={exporter.status === "disabled"}
            onClick={unitTestExporterTool.open}
          >
            {t("Export Results")}
          </MenuItem>
        )}
        {(generator.status !== "hidden" || exporter.status !== "hidden") && <MenuSeparator />}
        <MenuRadioGroup
          label={t("Unit Tests")}
          value={testFilter}
          onValueChange={(chosen) => {
            // The lookup turns the value that the group reports into a known filter. A value that
            // is not in the list finds nothing and leaves the store unchanged.
            const filter = filters.find(({ value }) => value === chosen);
            if (filter) dispatch(unitTestFilterChanged(filter.value));
          }}
        >
          {filters.map(({ value, label }) => (
            <MenuRadioItem key={value} value={value}>
              {t(label)}
            </MenuRadioItem>
          ))}
        </MenuRadioGroup>
        <MenuSeparator />
        <MenuItem
          icon={ChevronsUpDown}
          onClick={() => dispatch(unitTestDetailsChanged(tests.map(({ key }) => key)))}
        >
          {t("Expand all tests")}
        </MenuItem>
        <MenuItem icon={ChevronsDownUp} onClick={() => dispatch(unitTestDetailsChanged([]))}>
          {t("Collapse all tests")}
        </MenuItem>
        <MenuSeparator />
        <MenuItem
          icon={Settings}
          onClick={() => settingsDialogHandle.openWithPayload("autoRunUnitTests")}
        >
          {t("Edit Settings")}
        </MenuItem>
        <OutsideLink icon={BookOpenText} to={UNIT_TESTS_DOCS_URL} topic="unit-tests">
          {t("Documentation")}
        </OutsideLink>
      </MenuPopup>
    </Menu.Root>
  );
}
