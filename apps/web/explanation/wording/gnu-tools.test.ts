import { execFileSync } from "node:child_process";
import type { RegexFlavor } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { explainPattern } from "../pattern/explain-pattern.ts";
import { explanationToText } from "../pattern/explanation-text.ts";

test.each<[flavor: RegexFlavor, regex: string, sign: string, found: string]>([
  ["posix_bre", "[\\d]", "\\d", "d"],
  ["posix_bre", "[^\\s]", "\\s", "d"],
  ["posix_bre", "cost $5", "$", "cost $5"],
  ["posix_bre", "a^b", "^", "a^b"],
  ["posix_ere", "\\d", "\\d", "d"],
])("in %s, grep finds what is said of %s", (flavor, regex, sign, found) => {
  const explanation = explanationToText(explainPattern(regex, { flavor, flags: "" }));
  expect(explanation).toContain(`GNU grep and sed take ${sign} literally here.`);
  const args = ["-o", flavor === "posix_ere" ? "-E" : "-G", "--", regex];
  const output = execFileSync("grep", args, { input: found, encoding: "utf8", stdio: "pipe" });
  expect(output).toBe(`${found}\n`);
});

test.each(["^a$", "\\(^a\\)", "\\(a$\\)", "^a\\|^b$"])(
  "grep reads the anchors of %s alike",
  (regex) => {
    const explanation = explanationToText(
      explainPattern(regex, { flavor: "posix_bre", flags: "" }),
    );
    expect(explanation).not.toContain("literally");
  },
);
