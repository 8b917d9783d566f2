/*
 * Turns two names round in one flavour after another, with a pattern and a replacement in that
 * flavour's own syntax, and compares the result with the same text each time. The loop leaves the
 * last flavour of the table in place, so the export and the restart after it work with that one.
 */
import { readFileSync } from "node:fs";
import { expect, test } from "vitest";
import { createProfile, startApplication } from "../support/application.ts";

const names = "Lovelace, Ada; Hopper, Grace";
const turned = "Ada Lovelace; Grace Hopper";

/**
 * Keeps backslashes as they are written, so \w reaches the field as two characters. String.raw
 * doesn't need its object, so it can be taken out like this.
 */
const { raw } = String;
const usual = { pattern: raw`(\w+), (\w+)`, replacement: "$2 $1" };

/** How each flavour turns the names; the last one is left open. */
const flavors = [
  { flavor: "JavaScript", pattern: raw`(?<last>\w+), (?<first>\w+)`, replacement: "$<first> $1" },
  { flavor: "Python", pattern: usual.pattern, replacement: raw`\2 \g<1>` },
  { flavor: "Golang", ...usual },
  { flavor: "Java", ...usual },
  { flavor: ".NET 10.0 (C#)", ...usual },
  { flavor: "Rust", ...usual },
  { flavor: "POSIX ERE", ...usual },
  {
    flavor: "POSIX BRE (grep/sed)",
    pattern: raw`\([A-Z][a-z]*\), \([A-Z][a-z]*\)`,
    replacement: raw`\2 \1`,
  },
  { flavor: "PCRE (Legacy)", ...usual },
  { flavor: "PCRE2 (PHP)", ...usual },
];

test("a list of names is turned round in every flavour, exported, and there after a restart", async () => {
  const profile = createProfile();
  const application = await startApplication(profile.folder);
  const editor = await application.getEditor();
  await editor.getByRole("textbox", { name: "Test String" }).fill(names);
  await editor.getByRole("link", { name: "Substitution" }).click();
  const result = editor.getByRole("textbox", { name: "Substitution result" });
  for (const { flavor, pattern, replacement } of flavors) {
    await editor.getByRole("button", { name: /^Flavor/ }).click();
    await editor.getByRole("menuitemradio", { name: flavor, exact: true }).click();
    // Every flavour ends in the same text, so a result left over from the one before would pass at
    // once. With an empty replacement both matches vanish and only the "; " between them stays,
    // which has to show before the real replacement is filled in.
    await editor.getByRole("textbox", { name: "Replacement" }).fill("");
    await editor.getByRole("textbox", { name: "Regular expression" }).fill(pattern);
    await expect.poll(() => result.innerText(), { message: flavor }).toBe("; ");
    await editor.getByRole("textbox", { name: "Replacement" }).fill(replacement);
    await expect.poll(() => result.innerText(), { message: flavor }).toBe(turned);
  }

  await editor.getByRole("button", { name: "Export Matches" }).first().click();
  // The waiting begins before the click, or a download that starts at once could be missed.
  const download = application.window.waitForEvent("download");
  await editor.getByRole("button", { name: "Download all matches" }).click();
  const file = await download;
  expect(file.suggestedFilename()).toBe("regex-matches.json");
  // Each match is a list with the whole match first and its two groups after it. Further fields in
  // the file are ignored.
  expect(JSON.parse(readFileSync(await file.path(), "utf8"))).toMatchObject([
    [{ content: "Lovelace, Ada" }, { content: "Lovelace" }, { content: "Ada" }],
    [{ content: "Hopper, Grace" }, { content: "Hopper" }, { content: "Grace" }],
  ]);
  await application.quit();

  const restarted = await startApplication(profile.folder);
  const reopened = await restarted.getEditor();
  await expect
    .poll(() => reopened.getByRole("textbox", { name: "Substitution result" }).innerText())
    .toBe(turned);
  expect([...application.errors, ...restarted.errors]).toEqual([]);
});
