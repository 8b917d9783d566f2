/*
 * Runs the application against a local HTTP server that plays the language model, and checks both
 * what the assistant does with the answers and what it sends. The answers are queued before the
 * start and used up one per request, while each request body is added to a list that the tests can
 * read. A test opens the assistant before it asks anything. The last tests load a workspace in
 * which each text carries a marked word, so that the words on screen can be compared with the
 * words sent.
 */
import { once } from "node:events";
import { writeFileSync } from "node:fs";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { join } from "node:path";
import type { Locator } from "playwright-core";
import { expect, onTestFinished, test } from "vitest";
import { createProfile, startApplication } from "../support/application.ts";
import { findBarriers } from "../support/barriers.ts";
import { addKeyring, signIn } from "../support/sign-in.ts";

/** What the model says to one question; a refusal names the seconds to wait. */
type Answer = { message: string; [member: string]: unknown } | { retryAfter: number };

/** A language model as the application knows it: an address that answers questions, and keeps them. */
async function startModel(answers: Answer[], received: string[]): Promise<string> {
  const model = createServer(async (request, response) => {
    received.push(Buffer.concat(await request.toArray()).toString());
    // Answers leave the queue in the order given. Once it is empty, `answer` is undefined,
    // JSON.stringify drops the `content` member, and the reply is `{"choices":[{"message":{}}]}`.
    const answer = answers.shift();
    if (answer && "retryAfter" in answer) {
      return response.writeHead(429, { "retry-after": `${answer.retryAfter}` }).end();
    }
    // The answer is JSON within JSON: `content` is a string that the application has to parse a
    // second time.
    const choices = [{ message: { content: JSON.stringify(answer) } }];
    return response.end(JSON.stringify({ choices }));
  }).listen(0, "127.0.0.1");
  onTestFinished(() => void model.close());
  // Port 0 lets the system pick a free port, and address() can tell which one only after the
  // server listens.
  await once(model, "listening");
  return `http://127.0.0.1:${(model.address() as AddressInfo).port}/chat/completions`;
}

/** Starts the application for somebody who has signed in, with a model that gives these answers. */
async function openAssistant(answers: Answer[], parameters: string[] = []) {
  const { folder } = createProfile();
  const received: string[] = [];
  // The address of the model is awaited while the options are being built, so the server listens
  // before the application starts.
  const { window, getEditor } = await startApplication(folder, {
    parameters,
    environment: {
      ...addKeyring(folder),
      SIEVELAB_ASSISTANT_URL: await startModel(answers, received),
      SIEVELAB_ASSISTANT_MODEL: "small",
      SIEVELAB_ASSISTANT_ALLOWANCE: "5/50",
    },
  });
  const page = await getEditor();
  await signIn(page);
  const question = page.getByRole("textbox", { name: "Ask the AI assistant" });
  const send = page.getByRole("button", { name: "Send" });
  return {
    window,
    page,
    /** All that has left the computer. */
    received,
    question,
    send,
    async open() {
      // An empty editor offers it too.
      await page.getByRole("button", { name: "AI Assistant", exact: true }).last().click();
      await page.getByRole("button", { name: "I understand" }).click();
      await page.getByRole("button", { name: "AI allowance", exact: true }).waitFor();
    },
    // Returns as soon as the question is sent; the caller waits for whatever the answer should
    // bring.
    async ask(text: string) {
      await question.fill(text);
      await send.click();
    },
  };
}

test("the assistant's pattern is tried, applied and taken back", async () => {
  const { page, open, ask } = await openAssistant([
    {
      message: "Only **paths** now.",
      regex: "/\\w+",
      tests: [
        { testString: "a/b", criteria: "EQUALS", compareString: "/b" },
        { testString: "b", criteria: "EQUALS", compareString: "b" },
      ],
    },
    { message: "Letters again.", regex: "[a-z]+" },
  ]);
  const pattern = page.getByRole("textbox", { name: "Regular expression" });
  await pattern.fill("\\w+");
  await page.getByRole("textbox", { name: "Test string" }).first().fill("usr/lib/a");
  await open();
  await ask("Only paths, please");
  const results = page.getByRole("list", { name: "Suggestion results" });
  // In "usr/lib/a" the suggested pattern finds "/lib" and "/a". The suggestion is tried on the
  // user's text before anything is applied.
  await results.getByText("2 matches").waitFor();
  expect(await findBarriers(page, "[aria-label='Details panel']")).toEqual([]);
  await page.getByRole("button", { name: "Apply regex" }).click();
  // The model wrote `/\w+` without an escape. The slash is escaped when the pattern is applied, so
  // the field shows `\/\w+`.
  await expect.poll(() => pattern.innerText()).toBe("\\/\\w+");
  await page.getByRole("button", { name: "Undo regex change" }).click();
  await expect.poll(() => pattern.innerText()).toBe("\\w+");
  await page.getByRole("button", { name: "Add selected unit tests" }).click();
  await page.getByText("Unit tests added").waitFor();
  await ask("And now letters");
  // The second answer brings no tests, so the score comes from the two added before: `[a-z]+`
  // finds "a" in "a/b", where "/b" is expected, and "b" in "b", which passes.
  await results.getByText("1/2 passed").waitFor();
});

test("the assistant's pipeline is applied, taken back and put away by clicks", async () => {
  const { page, open, ask } = await openAssistant([
    {
      message: "Sorted.",
      layers: [{ operation: "trim-lines" }, { operation: "sort-lines", direction: "ascending" }],
    },
  ]);
  await page.getByRole("link", { name: "Text Pipeline" }).click();
  await open();
  await ask("Sort the lines");
  await page.getByText("2/2 layers completed").waitFor();
  const sorting = page.getByRole("tab", { name: "Sort lines" });
  await page.getByRole("button", { name: "Apply pipeline" }).click();
  // The tab of the sorting layer serves as the sign for the whole pipeline: it comes with the
  // change and goes when that is undone.
  await sorting.waitFor();
  await page.getByRole("button", { name: "Undo pipeline change" }).click();
  await sorting.waitFor({ state: "detached" });
  const discard = page.getByRole("button", { name: "Discard suggestion" });
  await discard.click();
  await discard.waitFor({ state: "detached" });
});

test("a question that the service refuses comes back, and waits as long as it has to", async () => {
  // The first refusal lasts one second, short enough to see it run out. The second lasts an hour,
  // so the button must still be disabled when the test looks at it.
  const { page, question, send, open, ask } = await openAssistant([
    { retryAfter: 1 },
    { retryAfter: 3600 },
  ]);
  await open();
  await ask("Why?");
  const refusal = page.getByText("Too many AI requests. Try again shortly.");
  await refusal.waitFor();
  await refusal.waitFor({ state: "detached" });
  // Waits until it can be pressed again.
  await send.click();
  await refusal.waitFor();
  // Nothing has filled the field since the first question, so both the second sending and this
  // check rely on the text being put back after a refusal.
  expect(await question.inputValue()).toBe("Why?");
  expect(await send.isDisabled()).toBe(true);
});

/** Each text of the user has a word of its own, which tells where it has come from. */
const findWords = (text: string) => [...new Set(text.match(/§\w+/g))].sort();

const pattern = { regex: "§pattern", flavor: "pcre2", flags: "gm", delimiter: "/" };
const unitTest = { key: "a", target: "full-match", criteria: "EQUALS" };
const layer = { key: "a", disabled: false, settings: {} };
/**
 * This is the stretch that the attachment should cover, 28 characters long. "§far" and "§end" lie
 * just outside it in `text`, so either word in a request shows that too much was sent.
 */
const marked = "§before\n§marked §rest\n§after";
const text = `§far\n${marked}\n§end`;

/**
 * "§private" and "§own" belong to a test string and a unit test that no test attaches. They must
 * stay out of the requests, while the neighbours "§other" and "§test" are picked by hand.
 */
const workspace = {
  ...pattern,
  ...{ substString: "§replacement", extractionString: "§template" },
  testStrings: [
    { key: "a", name: "§name", value: text, disabled: false },
    { key: "b", name: "§other", value: "§text", disabled: false },
    { key: "c", name: "§private", value: "§private", disabled: false },
  ],
  selectedTestStringKey: "a",
  unitTests: [
    { ...unitTest, description: "§test", testString: "§subject", compareString: "§expected" },
    { ...unitTest, key: "b", description: "§own", testString: "§own", compareString: "§own" },
  ],
  pipeline: {
    initialInput: text,
    selectedLayerKey: "a",
    layers: [
      {
        ...{ ...layer, ...pattern, name: "§layer", substitution: "§replacement" },
        ...{ type: "regex", operation: "replace" },
      },
    ],
  },
};

/** Opens a workspace full of texts, for questions each of which is answered by "Yes." */
async function openTexts(persistedEditorMode: string, ...proposals: object[]) {
  const path = join(createProfile().folder, "texts.svlb");
  const content = { ...workspace, persistedEditorMode };
  writeFileSync(
    path,
    JSON.stringify({ format: "sievelab-workspace", version: 1, workspace: content }),
  );
  // Each proposal becomes one answer: `{}` gives a bare "Yes.", and `{ regex }` adds a suggestion
  // to it. A caller needs one proposal per question, or it waits for a "Yes." that never comes.
  const answers = proposals.map((proposal) => ({ message: "Yes.", ...proposal }));
  const { window, page, received, question, open } = await openAssistant(answers, [path]);
  const log = page.getByRole("log", { name: "AI conversation" });

  /** Reads what stands in a part of the assistant, and what its attachments show when asked. */
  async function read(part: Locator): Promise<string> {
    const texts = [await part.innerText()];
    for (const chip of await part.locator("[aria-haspopup=dialog]").all()) {
      const name = await chip.innerText();
      // The preview is looked up by the text of its chip, so a chip without text has no name to
      // find it by.
      if (name === "") continue;
      await chip.click();
      const preview = page.getByRole("dialog", { name });
      texts.push(await preview.innerText());
      await window.keyboard.press("Escape");
      // One preview has to be gone before the next chip is clicked, so that only one dialog is
      // open at a time.
      await preview.waitFor({ state: "detached" });
    }
    return texts.join("\n");
  }

  return {
    page,
    press: (key: string) => window.keyboard.press(key),
    async attachSelection() {
      await open();
      await page.getByText("§marked §rest").dblclick({ position: { x: 20, y: 8 } });
      await page.getByRole("button", { name: "Add context" }).click();
      await page.getByRole("button", { name: "Attachments" }).click();
    },
    /** Compares what the window shows before a question is sent with what the model gets. */
    async expectShownIsSent(prompt: string, ...editors: string[]) {
      await question.fill(prompt);
      // All that is on screen is read before Enter, because the answer adds to the log and would
      // blur what was shown at the time of asking.
      const attached = await read(question.locator(".."));
      const said = await read(log);
      const edited = await Promise.all(
        editors.map((name) => page.getByRole("textbox", { name }).innerText()),
      );
      // The count of earlier requests is also the index of the next one and of its answer. For the
      // second question it is 1, so `nth(1)` waits for the second "Yes." and `received[1]` is the
      // body to look at.
      const { length } = received;
      await question.press("Enter");
      await log.getByText("Yes.").nth(length).waitFor();
      const { messages } = JSON.parse(received[length]!);
      // The first message is left out of the comparison. findWords sorts the words and drops
      // doubles, so "§second §layer" gives "§layer" and "§second", however often they occur.
      const sent = findWords(JSON.stringify(messages.slice(1)));
      const asked = findWords([prompt, attached, ...edited].join("\n"));
      // The check runs both ways: each word on screen for this question must be sent, and each
      // word sent must have been on screen, now or earlier in the conversation.
      expect(sent).toEqual(expect.arrayContaining(asked));
      // What was said and attached before goes along again.
      expect([...asked, ...findWords(said)]).toEqual(expect.arrayContaining(sent));
      return attached;
    },
  };
}

test("a language model gets what is shown with a question about a pattern, and nothing else", async () => {
  const { page, press, attachSelection, expectShownIsSent } = await openTexts(
    "match",
    { regex: "§proposal" },
    {},
    {},
  );
  await attachSelection();
  for (const [kind, name] of [
    ["Unit tests", "§test"],
    ["Test strings", "§other"],
  ]) {
    await page.getByRole("combobox", { name: kind }).click();
    await page.getByRole("option", { name }).click();
    await press("Escape");
  }
  await page.getByRole("button", { name: "Close" }).click();
  const attached = await expectShownIsSent("§first", "Regular expression");
  expect(attached).toContain(`${marked.length} characters`);
  // The first answer has put "§proposal" into the log, so that word may go along from here on.
  await expectShownIsSent("§second", "Regular expression");
  await page.getByRole("link", { name: "Substitution" }).click();
  await expectShownIsSent("§third", "Regular expression", "Replacement");
});

test("a language model gets what is shown with a question about a pipeline, and nothing else", async () => {
  const { page, attachSelection, expectShownIsSent } = await openTexts("text-pipeline", {}, {});
  await page.getByRole("tab", { name: "Input" }).click();
  await attachSelection();
  await page.getByRole("textbox", { name: "Expected output" }).fill("§wanted");
  await page.getByRole("button", { name: "Attach", exact: true }).click();
  await page.getByRole("tab", { name: "§layer" }).click();
  // The layer's name stands in its tab, which none of the reads covers. With the same word in the
  // prompt it counts as shown.
  await expectShownIsSent("§layer", "Regular expression", "Replacement");
  await expectShownIsSent("§second §layer", "Regular expression", "Replacement");
});
