/*
 * Records a pattern with nested loops in the debugger, looks at its hotspots and steps through its
 * first events by keyboard. It then puts a possessive pattern in its place and records again, to
 * show that the trace becomes short and complete.
 */
import { expect, test } from "vitest";
import { createProfile, startApplication } from "../support/application.ts";

test("the debugger shows where the time goes, and that a change of the pattern saves it", async () => {
  const profile = createProfile();
  const application = await startApplication(profile.folder);
  const { keyboard } = application.window;
  const editor = await application.getEditor();
  const pattern = editor.getByRole("textbox", { name: "Regular expression" });
  await editor.getByRole("textbox", { name: "Test String" }).fill("aaaaaaaaaaaaaaaaaaaaaaac");
  await pattern.fill("(a+)+b");

  await keyboard.press("Shift+Alt+D");
  const dialog = editor.getByRole("dialog", { name: "Regex Debugger" });
  await dialog.getByText("Recorded 10,000 events and 1 attempt").waitFor();
  // The loop around the loop is painted as the hottest place.
  const pieces = await dialog
    .getByRole("region", { name: "Pattern hotspots" })
    .locator("code span")
    .evaluateAll((spans) =>
      spans.map((span) => ({
        text: span.textContent,
        heat: Number(getComputedStyle(span).backgroundColor.match(/([\d.]+)\)$/)?.[1]),
      })),
    );
  // Heat is the last number in a piece's background colour, such as 0.4 in `rgba(255, 0, 0, 0.4)`.
  expect(pieces.toSorted((a, b) => b.heat - a.heat)[0]?.text).toBe(")+");

  const inspector = dialog.getByRole("complementary", { name: "Input and captures" });
  // The inner `a+` takes all 23 letters, the outer loop fails to go round again at "c", and `b`
  // fails there too. Only then is one letter given back.
  for (const outcome of ["Consumed 23 characters", "Did not match", "Did not match"]) {
    await keyboard.press("Shift+ArrowRight");
    await inspector.getByText(outcome).waitFor();
  }
  await keyboard.press("Shift+ArrowRight");
  await inspector.getByText("Gave back 1 character").waitFor();
  await keyboard.press("Escape");
  await dialog.waitFor({ state: "detached" });

  await pattern.fill("a++b");
  await keyboard.press("Shift+Alt+D");
  // The 24 characters offer 25 places to start, the end included. `a++` gives nothing back, so
  // each attempt fails quickly.
  await dialog.getByText(/^Recorded \d{3} events and 25 attempts$/).waitFor();
  expect(await dialog.getByText("Incomplete trace").count()).toBe(0);
  expect(application.errors).toEqual([]);
});
