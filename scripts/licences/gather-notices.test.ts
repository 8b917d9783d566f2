/*
 * Checks what `gatherNotices` collects from the installed packages and the built engines, so both
 * must be there before it runs.
 */
import { expect, test } from "vitest";
import { gatherNotices } from "./gather-notices.ts";

test("every component that is shipped has the text of its licence", () => {
  const { notices, sources } = gatherNotices();
  const names = Object.keys(notices);
  const withoutVersions = names.map((name) => name.replace(/@[\d.]+$/, ""));
  expect(withoutVersions).toEqual(
    expect.arrayContaining([
      "react",
      "scheduler",
      "valibot",
      "@fontsource-variable/source-code-pro",
      "pcre2 (regex engine)",
      "Character maps (PDF reader)",
      "Simple Icons",
      "Unicode data",
    ]),
  );
  expect(names.filter((name) => /^@(sievelab|types)\//.test(name))).toEqual([]);
  // Without a licence text, `readLicence` falls back to one short sentence, which this length
  // catches.
  expect(names.filter((name) => notices[name]!.length < 300)).toEqual([]);
  expect(Object.values(sources)).toEqual([expect.stringMatching(/^https:\/\/.*[^.git]$/)]);
});
