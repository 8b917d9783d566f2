/*
 * Provides the button of each row and the single menu that all those buttons open. A button passes
 * its test as the payload of a shared handle, and the menu draws its actions for whichever payload
 * it was opened with. The actions work on the store, open other dialogs at the test, or hand it to
 * the assistant; deleting is only requested from the parent. Actions that work on the current
 * state of a test first emit an event that flushes pending input.
 */
import { Menu } from "@base-ui/react/menu";
import { t } from "@sievelab/translations";
import { Bug, CopyPlus, Ellipsis, Gauge, Paperclip, Sparkles, Trash2 } from "lucide-react";
import { memo, useContext, useEffect } from "react";
import {
  AssistantLauncherContext,
  benchmarkDialogHandle,
  regexDebuggerDialogHandle,
} from "../../connections/index.ts";
import { appEvents, trackEvent } from "../../page/index.ts";
import { useAppDispatch, useAppSelector, useEditorCapability } from "../../store/index.ts";
import { unitTestDuplicated } from "../../store/unit-tests/index.ts";
import { IconButton, MenuItem, MenuPopup, MenuSeparator } from "../../ui/index.ts";
import { askToFixTest } from "../ask-to-fix-test.ts";

/**
 * What a button hands to the menu. The key identifies the test in the store and stays with it,
 * while the position changes when tests are reordered and serves for labels and for the tool
 * dialogs.
 */
interface RowMenuTest {
  testKey: string;
  /** Its place in the whole list, from 0. */
  position: number;
}

/** Opens the one menu of all rows at the button of each. */
const rowMenuHandle = Menu.createHandle<RowMenuTest>();

/** The button of a row, which stays as it is while results come and go. */
export const RowMenuButton = memo(function RowMenuButton({
  className,
  ...test
}: RowMenuTest & { className?: string }) {
  // All props are strings or numbers, so memo can compare them by value. The payload object is
  // built inside for that reason: passed in as a prop, a new object at each draw would defeat
  // memo.
  return (
    <Menu.Trigger
      handle={rowMenuHandle}
      payload={test}
      render={
        <IconButton
          variant="ghost"
          icon={Ellipsis}
          tooltip={t("Test actions")}
          aria-label={t("Test {1} actions", test.position + 1)}
          className={className}
        />
      }
    />
  );
});

interface UnitTestRowMenuProps {
  /** Told the key of the test whose menu is in view, and null when it is gone. */
  onTestChange: (key: string | null) => void;
  /**
   * Only asks for the deletion; the parent removes the test after a confirmation.
   */
  onDeleteRequest: (key: string) => void;
}

/** What can be done with one test. */
export function UnitTestRowMenu(props: UnitTestRowMenuProps) {
  // One root for all rows spares each row a menu of its own. The payload may be undefined while no
  // button has opened the menu, and the popup then has no actions.
  return (
    <Menu.Root handle={rowMenuHandle}>
      {({ payload: test }) => (
        <MenuPopup align="end">{test && <UnitTestRowActions {...test} {...props} />}</MenuPopup>
      )}
    </Menu.Root>
  );
}

function UnitTestRowActions({
  testKey,
  position,
  onTestChange,
  onDeleteRequest,
}: RowMenuTest & UnitTestRowMenuProps) {
  const dispatch = useAppDispatch();
  // True while any test runs, not just this one. It greys duplicating, fixing, deleting and the
  // tools; adding to the AI context stays possible.
  const running = useAppSelector(({ unitTests }) => unitTests.runningTestKeys.length > 0);
  const hasFailed = useAppSelector(({ unitTests }) =>
    Boolean(unitTests.testResults[testKey]?.error),
  );
  // Without a launcher in the context, the entries for the assistant are left out along with their
  // separator.
  const launcher = useContext(AssistantLauncherContext);
  // Both capability hooks are called at every render, in the same order, and hidden tools are
  // filtered out afterwards. Calling them conditionally would break the rules of hooks.
  const tools = [
    {
      state: useEditorCapability("regex-debugger", "contextual"),
      icon: Bug,
      label: t("Debug Test"),
      handle: regexDebuggerDialogHandle,
    },
    {
      state: useEditorCapability("benchmark-regex", "contextual"),
      icon: Gauge,
      label: t("Benchmark Test"),
      handle: benchmarkDialogHandle,
    },
  ].filter(({ state }) => state.status !== "hidden");

  // The menu stays in the page until it has faded out.
  useEffect(() => {
    // When the menu moves from test a to test b, the cleanup reports null first and the effect
    // then reports b, so the parent ends with the right key. A callback with a new identity at
    // each draw would repeat this pair each time.
    onTestChange(testKey);
    return () => onTestChange(null);
  }, [onTestChange, testKey]);

  function duplicate() {
    // Has to come first, so that text still waiting in an editor is in the store when the copy is
    // made.
    appEvents.emit("flush:state");
    dispatch(unitTestDuplicated(testKey));
    trackEvent("tool.used", { tool: "unit-tests", action: "add" });
  }

  return (
    <>
      <MenuItem icon={CopyPlus} disabled={running} onClick={duplicate}>
        {t("Duplicate test")}
      </MenuItem>
      {launcher && (
        <>
          <MenuSeparator />
          <MenuItem icon={Paperclip} onClick={() => launcher.attachTest(testKey, "unit-test")}>
            {t("Add to AI context")}
          </MenuItem>
          {hasFailed && (
            <MenuItem
              icon={Sparkles}
              disabled={running}
              onClick={() => askToFixTest(launcher, testKey)}
            >
              {t("Fix with AI Assistant")}
            </MenuItem>
          )}
        </>
      )}
      {tools.length > 0 && <MenuSeparator />}
      {tools.map(({ state, icon, label, handle }) => (
        <MenuItem
          key={label}
          icon={icon}
          disabled={running || state.status === "disabled"}
          onClick={() => {
            // The tool should open with what was typed last, so the flush goes before it. Its
            // testId is the position counted from 0: the third test is opened as 2.
            appEvents.emit("flush:state");
            handle.openWithPayload({ testId: position });
          }}
        >
          {label}
        </MenuItem>
      ))}
      <MenuSeparator />
      <MenuItem
        icon={Trash2}
        variant="danger"
        disabled={running}
        onClick={() => onDeleteRequest(testKey)}
      >
        {t("Delete")}
      </MenuItem>
    </>
  );
}
