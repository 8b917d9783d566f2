import { once } from "node:events";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { expect, onTestFinished, test } from "vitest";
import { createProfile, startApplication } from "../support/application.ts";
import { addKeyring, signIn } from "../support/sign-in.ts";

const unitTest = { target: "full-match", criteria: "EQUALS", description: null };

/** What the model says, one after the other; a number is the status of a failure. */
const answers = [
  {
    message: "Only **digits** now.",
    regex: "\\d+",
    tests: [
      { ...unitTest, testString: "a12", compareString: "12" },
      { ...unitTest, testString: "b", compareString: "b" },
    ],
  },
  429,
  { message: "Letters again.", regex: "[a-z]+" },
];

/** A language model as the application knows it: an address that answers questions. */
async function startModel(): Promise<string> {
  const model = createServer((_, response) => {
    const answer = answers.shift();
    if (typeof answer === "number") return response.writeHead(answer, { "retry-after": "2" }).end();
    const choices = [{ message: { content: JSON.stringify(answer) } }];
    return response.end(JSON.stringify({ choices }));
  }).listen(0, "127.0.0.1");
  onTestFinished(() => void model.close());
  await once(model, "listening");
  return `http://127.0.0.1:${(model.address() as AddressInfo).port}/chat/completions`;
}

test("the assistant's proposals are tried, applied and taken back", async () => {
  const { folder } = createProfile();
  const { getEditor } = await startApplication(folder, {
    environment: {
      ...addKeyring(folder),
      SIEVELAB_ASSISTANT_URL: await startModel(),
      SIEVELAB_ASSISTANT_MODEL: "small",
    },
  });
  const page = await getEditor();
  await signIn(page);
  const pattern = page.getByRole("textbox", { name: "Regular expression" });
  await pattern.fill("\\w+");
  await page.getByRole("textbox", { name: "Test string" }).first().fill("room 7 and 8");
  await page.getByRole("button", { name: "AI Assistant" }).click();
  await page.getByRole("button", { name: "I understand" }).click();
  const question = page.getByRole("textbox", { name: "Ask the AI assistant" });
  const send = page.getByRole("button", { name: "Send" });
  const ask = async (text: string) => {
    await question.fill(text);
    await send.click();
  };

  await ask("Only numbers, please");
  const results = page.getByRole("list", { name: "Suggestion results" });
  await results.getByText("2 matches").waitFor();
  await page.getByRole("button", { name: "Apply regex" }).click();
  await expect.poll(() => pattern.innerText()).toBe("\\d+");
  await page.getByRole("button", { name: "Undo regex change" }).click();
  await expect.poll(() => pattern.innerText()).toBe("\\w+");
  await page.getByRole("button", { name: "Add selected unit tests" }).click();
  await page.getByText("Unit tests added").waitFor();

  // The question comes back, and can be asked again as soon as the service allows it.
  await ask("And now letters");
  await page.getByText("Too many AI requests. Try again shortly.").waitFor();
  expect(await question.inputValue()).toBe("And now letters");
  expect(await send.isDisabled()).toBe(true);
  await expect.poll(() => send.isDisabled(), { timeout: 10_000 }).toBe(false);
  await send.click();
  await results.getByText("1/2 passed").waitFor();
});
