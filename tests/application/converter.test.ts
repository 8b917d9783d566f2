/*
 * Takes one PCRE2 pattern to JavaScript, Python and Golang in the started application, converts it
 * there, and then loads a conversion from the converter's own dialog. Each round undoes its
 * conversion and goes back to PCRE2, so the next one starts from the same pattern and the same two
 * matches.
 */
import { expect, test } from "vitest";
import { createProfile, startApplication } from "../support/application.ts";

const { raw } = String;
/**
 * In the test string this matches "Ada" and "1815" only, since `\K` drops the key and the equals
 * sign from the match.
 */
const source = raw`(?<key>\w++)\h*=\h*\K(?<value>\S+)`;

test("a pattern goes through three flavours: each conversion says what it could not keep, and can be taken back", async () => {
  const profile = createProfile();
  const application = await startApplication(profile.folder);
  const editor = await application.getEditor();
  const pattern = editor.getByRole("textbox", { name: "Regular expression" });
  const press = (name: string) => editor.getByRole("button", { name, exact: true }).click();
  const switchTo = async (label: string) => {
    await editor.getByRole("button", { name: /^Flavor/ }).click();
    await editor.getByRole("menuitemradio", { name: label, exact: true }).click();
  };
  await editor.getByRole("textbox", { name: "Test String" }).fill("name = Ada\nyear\t=1815");
  await pattern.fill(source);

  // Only the part around the first group is compared. The possessive `\w++` has to become `\w+`
  // for JavaScript and Golang, while for Python just the `(?P<key>` spelling is checked.
  for (const [label, key] of [
    ["JavaScript", raw`(?<key>\w+)`],
    ["Python", "(?P<key>"],
    ["Golang", raw`(?P<key>\w+)`],
  ] as const) {
    await switchTo(label);
    await editor.getByText(/^Your regex was valid in PCRE2/).waitFor();
    await press("Try Regex Converter");
    await editor.getByText(`Conversion to ${label} may need manual fixes`).waitFor();
    await expect.poll(() => pattern.innerText(), { message: label }).toContain(key);
    await press("Undo");
    await expect.poll(() => pattern.innerText()).toBe(source);
    await switchTo("PCRE2 (PHP)");
    await editor.getByText("2 matches").waitFor();
  }

  await switchTo("Python");
  await press("Just once");
  await press("Open converter");
  const converter = editor.getByRole("dialog", { name: "Regex Converter" });
  await converter.getByText(raw`No conversion is available for \K in the target flavor.`).waitFor();
  await converter.getByRole("button", { name: "PCRE (Legacy)" }).click();
  await converter.getByRole("button", { name: "Load PCRE (Legacy) into editor" }).click();
  await editor.getByRole("button", { name: "Flavor: PCRE (Legacy)" }).waitFor();
  // The legacy flavour takes the pattern as it is, `\K` included, so loading it changes the
  // flavour but neither the text nor the matches.
  await expect.poll(() => pattern.innerText()).toBe(source);
  await editor.getByText("2 matches").waitFor();
  expect(application.errors).toEqual([]);
});
