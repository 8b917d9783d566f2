import { RegexFlavor } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { convertRegex } from "./index.ts";

const { raw } = String;

/** Converts a pattern of PCRE2; the target as text between slashes, with its flags. */
function convert(regex: string, targetFlavor: RegexFlavor, flags = "") {
  const { pattern } = convertRegex({ regex, flags, sourceFlavor: "pcre2" }, { targetFlavor });
  return { ...pattern, text: `/${pattern.target.regex}/${pattern.target.flags}` };
}

test.each<[RegexFlavor, string, string]>([
  ["python", "(?<year>a)-(?&year)", "(?P<year>a)-(?&year)"],
  ["python", raw`(?<year>a)\k<year>`, "(?P<year>a)(?P=year)"],
  ["python", raw`a\/b"`, raw`a\/b"`],
  ["posix_bre", "(ab)+", raw`\(ab\)\{1,\}`],
  ["posix_bre", "(ab){2}x*", raw`\(ab\)\{2\}x*`],
  ["dotnet", "a++b", "(?>a+)b"],
  ["javascript", raw`\x{1F600}\Qa.b\E`, raw`\u{1F600}a\.b`],
])("%s writes %s as %s", (flavor, regex, target) => {
  expect(convert(regex, flavor).target.regex).toBe(target);
});

test("blanks and comments of free spacing go where the target has no such mode", () => {
  expect(convert("a b # c\n[ d]", "javascript", "gx").text).toBe("/ab[ d]/g");
  expect(convert("a b # c\n[ d]", "python", "gx").text).toBe("/a b # c\n[ d]/gx");
});

test.each(Object.values(RegexFlavor))(
  "a pattern of %s stays as it is in its own flavour",
  (flavor) => {
    const source = { regex: "a[b-d]*", flags: "gi", sourceFlavor: flavor };
    const { pattern } = convertRegex(source, { targetFlavor: flavor });
    expect(pattern).toMatchObject({ status: "compatible", changes: [], issues: [], warnings: [] });
  },
);

test("a replacement follows its groups", () => {
  const { replacement } = convertRegex(
    { regex: "(?<year>a)(b)", flags: "g", sourceFlavor: "pcre2", replacement: `\${year}0$2` },
    { targetFlavor: "dotnet" },
  );
  // Named groups have the last numbers there.
  expect(replacement).toMatchObject({ status: "converted", target: `\${year}0\${1}`, issues: [] });
});
