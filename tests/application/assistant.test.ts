import { once } from "node:events";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { expect, onTestFinished, test } from "vitest";
import { createProfile, startApplication } from "../support/application.ts";
import { findBarriers } from "../support/barriers.ts";
import { addKeyring, signIn } from "../support/sign-in.ts";

/** What the model says to one question; a refusal names the seconds to wait. */
type Answer = { message: string; [member: string]: unknown } | { retryAfter: number };

/** A language model as the application knows it: an address that answers questions. */
async function startModel(answers: Answer[]): Promise<string> {
  const model = createServer((_, response) => {
    const answer = answers.shift();
    if (answer && "retryAfter" in answer) {
      return response.writeHead(429, { "retry-after": `${answer.retryAfter}` }).end();
    }
    const choices = [{ message: { content: JSON.stringify(answer) } }];
    return response.end(JSON.stringify({ choices }));
  }).listen(0, "127.0.0.1");
  onTestFinished(() => void model.close());
  await once(model, "listening");
  return `http://127.0.0.1:${(model.address() as AddressInfo).port}/chat/completions`;
}

/** Starts the application for somebody who has signed in, with a model that gives these answers. */
async function openAssistant(...answers: Answer[]) {
  const { folder } = createProfile();
  const { getEditor } = await startApplication(folder, {
    environment: {
      ...addKeyring(folder),
      SIEVELAB_ASSISTANT_URL: await startModel(answers),
      SIEVELAB_ASSISTANT_MODEL: "small",
      SIEVELAB_ASSISTANT_ALLOWANCE: "5/50",
    },
  });
  const page = await getEditor();
  await signIn(page);
  const question = page.getByRole("textbox", { name: "Ask the AI assistant" });
  const send = page.getByRole("button", { name: "Send" });
  return {
    page,
    question,
    send,
    async open() {
      // An empty editor offers it too.
      await page.getByRole("button", { name: "AI Assistant", exact: true }).last().click();
      await page.getByRole("button", { name: "I understand" }).click();
      await page.getByRole("button", { name: "AI allowance", exact: true }).waitFor();
    },
    async ask(text: string) {
      await question.fill(text);
      await send.click();
    },
  };
}

test("the assistant's pattern is tried, applied and taken back", async () => {
  const { page, open, ask } = await openAssistant(
    {
      message: "Only **paths** now.",
      regex: "/\\w+",
      tests: [
        { testString: "a/b", criteria: "EQUALS", compareString: "/b" },
        { testString: "b", criteria: "EQUALS", compareString: "b" },
      ],
    },
    { message: "Letters again.", regex: "[a-z]+" },
  );
  const pattern = page.getByRole("textbox", { name: "Regular expression" });
  await pattern.fill("\\w+");
  await page.getByRole("textbox", { name: "Test string" }).first().fill("usr/lib/a");
  await open();
  await ask("Only paths, please");
  const results = page.getByRole("list", { name: "Suggestion results" });
  await results.getByText("2 matches").waitFor();
  expect(await findBarriers(page, "[aria-label='Details panel']")).toEqual([]);
  await page.getByRole("button", { name: "Apply regex" }).click();
  await expect.poll(() => pattern.innerText()).toBe("\\/\\w+");
  await page.getByRole("button", { name: "Undo regex change" }).click();
  await expect.poll(() => pattern.innerText()).toBe("\\w+");
  await page.getByRole("button", { name: "Add selected unit tests" }).click();
  await page.getByText("Unit tests added").waitFor();
  await ask("And now letters");
  await results.getByText("1/2 passed").waitFor();
});

test("the assistant's pipeline is applied, taken back and put away by clicks", async () => {
  const { page, open, ask } = await openAssistant({
    message: "Sorted.",
    layers: [{ operation: "trim-lines" }, { operation: "sort-lines", direction: "ascending" }],
  });
  await page.getByRole("link", { name: "Text Pipeline" }).click();
  await open();
  await ask("Sort the lines");
  await page.getByText("2/2 layers completed").waitFor();
  const sorting = page.getByRole("tab", { name: "Sort lines" });
  await page.getByRole("button", { name: "Apply pipeline" }).click();
  await sorting.waitFor();
  await page.getByRole("button", { name: "Undo pipeline change" }).click();
  await sorting.waitFor({ state: "detached" });
  const discard = page.getByRole("button", { name: "Discard suggestion" });
  await discard.click();
  await discard.waitFor({ state: "detached" });
});

test("a question that the service refuses comes back, and waits as long as it has to", async () => {
  const { page, question, send, open, ask } = await openAssistant(
    { retryAfter: 1 },
    { retryAfter: 3600 },
  );
  await open();
  await ask("Why?");
  const refusal = page.getByText("Too many AI requests. Try again shortly.");
  await refusal.waitFor();
  await refusal.waitFor({ state: "detached" });
  // Waits until it can be pressed again.
  await send.click();
  await refusal.waitFor();
  expect(await question.inputValue()).toBe("Why?");
  expect(await send.isDisabled()).toBe(true);
});
