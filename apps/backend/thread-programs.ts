import { copyFileSync } from "node:fs";
import { join } from "node:path";
import type { Plugin } from "vite";

/** The programs of the server's threads, which a built server finds beside itself. */
export const threadPrograms = {
  "judge-thread": join(import.meta.dirname, "src/quiz/judge-thread.ts"),
  "backtracking-thread": join(import.meta.dirname, "src/backtracking/backtracking-thread.ts"),
};

/** Puts the engine beside the program that judges answers of the quiz with it. */
export function addJudgeEngine(): Plugin {
  const file = "pcre2lib.wasm";
  return {
    name: "add-judge-engine",
    writeBundle({ dir = "" }) {
      copyFileSync(join(import.meta.dirname, "../../engines/built", file), join(dir, file));
    },
  };
}
