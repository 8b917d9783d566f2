/*
 * Ties a test runner to the life of a component. An effect creates the runner, which then follows
 * the store by itself; the button and the shortcut reach it through a ref, and what is drawn is
 * read from the store.
 */
import { t } from "@sievelab/translations";
import { useEffect, useRef } from "react";
import { createMatchRunner } from "../../engines/index.ts";
import { trackEvent } from "../../page/index.ts";
import { shortcuts, useShortcuts } from "../../shortcuts/index.ts";
import { useAppSelector, useAppStore } from "../../store/index.ts";
import { selectUnitTestRegex, UnitTestRunner } from "./unit-test-runner.ts";

/** Lets the tests of the page run while the component is shown, and gives the way to steer them. */
export function useUnitTestRunner(): {
  canRun: boolean;
  running: boolean;
  runTests: () => void;
  cancelTesting: () => void;
} {
  const store = useAppStore();
  // Null until the effect has run, hence the `?.` at each use.
  const runner = useRef<UnitTestRunner>(null);
  useEffect(() => {
    const started = new UnitTestRunner(store, createMatchRunner());
    runner.current = started;
    // Puts off a run that is under way, so its tests are marked stale and the next runner can take
    // them up.
    return () => started.dispose();
  }, [store]);

  function runTests() {
    trackEvent("tool.used", { tool: "unit-tests", action: "run" });
    // Does nothing while no valid pattern is there, which `canRun` tells beforehand.
    runner.current?.runAll();
  }
  useShortcuts(
    () => [
      {
        shortcut: shortcuts.runUnitTests,
        group: "unit-tests",
        description: t("Run unit tests (when view is open)"),
        handler: runTests,
      },
    ],
    [],
  );

  const hasTests = useAppSelector(({ unitTests }) => unitTests.tests.length > 0);
  const isReady = useAppSelector((state) => selectUnitTestRegex(state) !== null);
  return {
    canRun: hasTests && isReady,
    running: useAppSelector(({ unitTests }) => unitTests.runningTestKeys.length > 0),
    runTests,
    cancelTesting: () => runner.current?.cancel(),
  };
}
