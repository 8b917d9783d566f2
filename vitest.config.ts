import { defineConfig } from "vitest/config";
import { PATIENCE } from "./tests/support/patience.ts";

/** What every kind of test has in common. */
const common = {
  exclude: [
    "**/node_modules/**",
    "**/dist/**",
    "**/.cache/**",
    // Set by `npm test -- --changed`: test files that would only run again what they have passed with.
    ...(process.env.SIEVELAB_PASSED_TESTS?.split(":") ?? []),
  ],
  // A process for each file would spend most of its time on loading what the others have loaded.
  isolate: false,
  setupFiles: ["tests/support/after-file.ts"],
  // For what hangs without waiting: each wait has a limit of its own, and some tests wait often.
  testTimeout: 5 * PATIENCE,
  hookTimeout: 5 * PATIENCE,
  expect: { poll: { timeout: PATIENCE } },
  // A page and its test take turns, a whole program keeps more than one processor busy.
  maxWorkers: "75%",
  // A processor taken away for seconds can break what a person would simply see a moment later. Only a
  // machine that nobody watches tries again: what fails now and then is most often a real fault.
  retry: process.env.CI ? 1 : 0,
};

/**
 * Application tests start the whole program; browser tests drive real Chromium; unit tests run in Node.
 * All stand in one queue, in this order: the short ones fill what the long ones leave.
 */
export default defineConfig({
  test: {
    projects: [
      {
        test: {
          ...common,
          name: "application",
          include: ["tests/**/*.test.ts"],
        },
      },
      {
        test: {
          ...common,
          name: "browser",
          include: ["{apps,packages,engines}/**/*.browser.test.ts"],
          globalSetup: "tests/support/browser-setup.ts",
          setupFiles: [...common.setupFiles, "tests/support/after-browser-file.ts"],
        },
      },
      {
        test: {
          ...common,
          name: "unit",
          include: ["{apps,packages,engines,scripts}/**/*.test.{ts,tsx}"],
          exclude: [...common.exclude, "**/*.browser.test.ts"],
        },
      },
    ],
  },
});
