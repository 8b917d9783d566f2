/*
 * Types a pattern into an editor on a new profile, and checks the match list, the explanation and
 * the ReDoS verdict before it takes a picture of the window. It then goes through ten flavours,
 * each with a pattern and the first match expected from it. All of them run on the same text,
 * whose exact characters decide the positions and matches below.
 */
import { copyFileSync } from "node:fs";
import { fileURLToPath } from "node:url";
import type { Frame } from "playwright-core";
import { expect, test } from "vitest";
import { createProfile, startApplication } from "../support/application.ts";

const picture = fileURLToPath(new URL("../../.cache/window.png", import.meta.url));
const readmePicture = fileURLToPath(new URL("../../docs/window.png", import.meta.url));

/**
 * The first line has 25 characters and a line break, so "ada" starts at 26 and "ada@lovelace" ends
 * at 38. An edit here shifts the positions that the test expects.
 */
const addresses = `Reservations for 12 March
ada@lovelace.example  table 4
grace@hopper.example  table 7, by the window
`;

/** What only the flavour's own engine reads so: its pattern, and the first match in the text above. */
const answers = [
  { flavor: "JavaScript", pattern: "[^]{3}(?=@)", match: "ada" },
  { flavor: "Python", pattern: "(?P<day>\\d+) March\\Z|12 M", match: "12 M" },
  { flavor: "Golang", pattern: "(?U)grace.+", match: "grace@" },
  { flavor: "Java", pattern: "[a-z&&[^aeiou]]{3}", match: "rch" },
  { flavor: ".NET 10.0 (C#)", pattern: "(?<depth>e)(?<-depth>x)", match: "ex" },
  { flavor: "Rust", pattern: "[\\w--[a-z]]\\w+", match: "Reservations" },
  { flavor: "POSIX ERE", pattern: "tab|table 7", match: "tab" },
  { flavor: "POSIX BRE (grep/sed)", pattern: "\\(l\\)ove\\1", match: "lovel" },
  { flavor: "PCRE (Legacy)", pattern: "(?|(window)|(door))", match: "window" },
  { flavor: "PCRE2 (PHP)", pattern: "ada@\\K\\w+", match: "lovelace" },
];

/** The list of matches, as the lines that a person reads. */
async function readMatches(editor: Frame): Promise<string[]> {
  const list = await editor.getByRole("region", { name: "Match Information" }).innerText();
  return list.split("\n");
}

test("a typed pattern shows its matches and groups, by each flavour's own engine", async () => {
  const profile = createProfile();
  const application = await startApplication(profile.folder);
  const editor = await application.getEditor();
  const pattern = editor.getByRole("textbox", { name: "Regular expression" });
  await editor.getByRole("textbox", { name: "Test String" }).fill(addresses);
  // Typed key by key, unlike the fills in this test, so that the pattern is built up the way a
  // user does it.
  await pattern.pressSequentially("(\\w+)@(\\w+)");
  await expect
    .poll(() => readMatches(editor))
    .toEqual([
      "Match Information",
      ...["Match 1", "26–38", "ada@lovelace", "Group 1", "26–29", "ada"],
      ...["Group 2", "30–38", "lovelace"],
      ...["Match 2", "56–68", "grace@hopper", "Group 1", "56–61", "grace"],
      ...["Group 2", "62–68", "hopper"],
    ]);
  const explanation = editor.getByRole("region", { name: "Explanation" });
  await explanation.getByText("any word character").first().waitFor();
  await editor.getByText("ReDoS: Safe").waitFor();
  await application.window.screenshot({ path: picture });
  // The picture in the docs is replaced only when this variable is set; other runs leave it as it
  // is.
  if (process.env.UPDATE_README_PICTURE) copyFileSync(picture, readmePicture);

  // After a change of flavour the previous pattern stands there until the new one is filled in, so
  // the result has to be polled.
  for (const { flavor, pattern: text, match } of answers) {
    await editor.getByRole("button", { name: /^Flavor/ }).click();
    await editor.getByRole("menuitemradio", { name: flavor, exact: true }).click();
    await pattern.fill(text);
    // The lines before index 3 are the heading, "Match 1" and its range, so index 3 is the matched
    // text itself, "ada@lovelace" in the first list above.
    await expect.poll(async () => (await readMatches(editor))[3], { message: flavor }).toBe(match);
  }
  expect(application.errors).toEqual([]);
});
