import { defineConfig } from "vitest/config";

/** How long a test waits for what a page is about to show: the limit is for what never comes. */
const expectation = { poll: { timeout: 20_000 } };

const skipped = ["**/node_modules/**", "**/dist/**", "**/.cache/**"];

/**
 * A processor taken away for seconds can break what a person would simply see a moment later. Only a
 * machine that nobody watches tries again: what fails now and then is most often a real fault.
 */
const retries = process.env.CI ? 1 : 0;

/**
 * Unit tests run in Node; browser tests drive real Chromium; application tests start the whole program.
 * One kind after the other: a page that waits for a processor behind other tests would seem slow.
 */
export default defineConfig({
  test: {
    projects: [
      {
        test: {
          name: "unit",
          sequence: { groupOrder: 0 },
          // A process for each file would spend most of its time on loading what the others have loaded.
          isolate: false,
          setupFiles: "tests/support/unit-setup.ts",
          // The limit is for what hangs, not for a busy machine.
          testTimeout: 30_000,
          include: ["{apps,packages,engines,scripts}/**/*.test.{ts,tsx}"],
          exclude: [...skipped, "**/*.browser.test.ts"],
        },
      },
      {
        test: {
          name: "browser",
          sequence: { groupOrder: 1 },
          maxWorkers: "50%",
          retry: retries,
          include: ["{apps,packages,engines}/**/*.browser.test.ts"],
          exclude: skipped,
          globalSetup: "tests/support/browser-setup.ts",
          expect: expectation,
          testTimeout: 60_000,
          hookTimeout: 60_000,
        },
      },
      {
        test: {
          name: "application",
          sequence: { groupOrder: 2 },
          retry: retries,
          include: ["tests/**/*.test.ts"],
          exclude: skipped,
          expect: expectation,
          testTimeout: 120_000,
          hookTimeout: 120_000,
          maxWorkers: "50%",
        },
      },
    ],
  },
});
