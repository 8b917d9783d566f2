/*
 * Calls the application's own server with fetch from inside the editor page, so that relative
 * addresses reach it. The first start asks for an analysis, saves a workspace and is killed. A
 * second start on the same profile folder must then answer the saved address with the same
 * content.
 */
import { expect, test } from "vitest";
import { createProfile, startApplication } from "../support/application.ts";

test("the own server finds its threads beside the built program, and what it saved outlives a loss of power", async () => {
  const profile = createProfile();
  const first = await startApplication(profile.folder);
  const page = await first.getEditor();
  const analysis = await page.evaluate(async () => {
    const body = JSON.stringify({
      pattern: "(a+)+b",
      parserOptions: { flavor: "pcre2", flags: "", delimiter: "/" },
      redosOptions: { minimumSeverity: "low" },
    });
    return (await fetch("/api/redos", { method: "POST", body })).json();
  });
  expect(analysis.findings).toMatchObject([{ kind: "repetition-ambiguity", severity: "high" }]);

  const path = await page.evaluate(async () => {
    const content = { editorMode: "text-pipeline", initialInput: "kept", layers: [] };
    const body = JSON.stringify({ permalinkFragment: null, ...content });
    const answer = await fetch("/api/workspace", { method: "POST", body });
    const { permalinkFragment, version } = await answer.json();
    return `/api/workspace/${permalinkFragment}/${version}`;
  });
  // Killed right after the answer, with no orderly quit that could still write something.
  await first.kill();

  const second = await startApplication(profile.folder);
  const editor = await second.getEditor();
  // The function runs in the page and can't see the test's variables, so the address is passed in.
  const saved = await editor.evaluate(async (address) => (await fetch(address)).json(), path);
  expect(saved.textPipeline.initialInput).toBe("kept");
});
