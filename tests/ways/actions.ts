import { type Attempt, choosePublic, insist, pressEnter, pressEscape } from "./attempt.ts";

/** The window has no such thing in this state. */
export const NOT_OFFERED = Symbol();

interface Action {
  act: (attempt: Attempt) => Promise<unknown>;
  /** The one that it differs from only by its answers: without a question the same comes of both. */
  variantOf?: string;
  /** The states in which it makes a difference. */
  states?: RegExp;
}

const save =
  ({ seat }: Attempt) =>
  () =>
    seat.press("Control+s");

/** Opens the dialog of the library, for a new entry or for the open one. */
async function publish(attempt: Attempt): Promise<unknown> {
  const find = async () => {
    // The end of a session brings another page.
    const page = await attempt.seat.getPage();
    const entry = page.getByRole("button", { name: /^(Publish to Library|Edit Library Entry)$/ });
    const isSignedOut = await page
      .getByRole("button", { name: "Account", exact: true })
      .isVisible();
    return !isSignedOut && (await entry.isVisible()) ? entry : null;
  };
  const entry = await find();
  if (!entry) return NOT_OFFERED;
  const press = async () => (await find())?.click();
  return insist(attempt, await entry.innerText(), press, choosePublic);
}

async function copyLinks(attempt: Attempt): Promise<void> {
  const { seat } = attempt;
  const page = await seat.getPage();
  await page.evaluate(() => {
    navigator.clipboard.write = async ([item]) => {
      const text = await item?.getType("text/plain");
      document.body.dataset.copied = await text?.text();
    };
  });
  await page.getByRole("button", { name: "Save & Share" }).click();
  const submenu = page.getByRole("menuitem", { name: "Copy…" });
  const links = page.getByRole("menuitem", { name: /link$/i });
  await page.getByRole("menuitem").first().waitFor();
  if (await submenu.isVisible()) await submenu.click();
  const link = links.filter({ hasText: /draft/i });
  const words = await link.innerText();
  await attempt.begin(
    `Save & Share, "${words}"`,
    async () => {
      await link.click();
      await page.locator("body[data-copied]").waitFor();
      seat.team.links.push((await page.locator("body").getAttribute("data-copied")) ?? "");
    },
    words,
  );
  await seat.press("Escape", "Escape");
}

/** Opens the assistant and agrees to what it says. */
async function openAssistant({ seat }: Attempt) {
  const page = await seat.getPage();
  const question = page.getByRole("textbox", { name: "Ask the AI assistant" });
  const consent = page.getByRole("button", { name: "I understand" });
  await page.getByRole("button", { name: "AI Assistant", exact: true }).last().click();
  await question.or(consent).first().waitFor();
  if (await consent.isVisible()) await consent.click();
  await question.waitFor();
  return { page, question, text: page.getByRole("textbox", { name: "Test String" }) };
}

async function ask(attempt: Attempt): Promise<void> {
  const { question } = await openAssistant(attempt);
  await question.fill("Why?");
  await attempt.begin("ask the assistant why", () => question.press("Enter"));
}

/** Marks one line below the secret, and looks at what is said to go along. */
async function askAboutLine(attempt: Attempt): Promise<void> {
  const { page, question, text } = await openAssistant(attempt);
  await text.fill(`${attempt.secret}\nharmless`);
  await text.press("Control+End");
  await text.press("Shift+Home");
  await page
    .getByRole("toolbar", { name: "Selection actions" })
    .getByRole("button")
    .first()
    .click();
  const attached = page.getByRole("button", { name: /^Selection · / });
  await attached.hover();
  const preview = page.getByRole("dialog", { name: /^Selection · / });
  const words = await preview.innerText();
  await attempt.begin("mark the line below, ask about it", () => question.press("Enter"), words);
}

/** Goes on typing in the text while the assistant is at work, which then has no answer. */
async function typeWhileAsking(attempt: Attempt): Promise<void> {
  const { seat, secret } = attempt;
  const { question, text } = await openAssistant(attempt);
  seat.team.modelAnswer = { text: "", delay: 700 };
  await question.fill("Why?");
  await question.press("Enter");
  await text.click();
  await attempt.begin("ask the assistant, type lines into the text until it fails", async () => {
    // The last ones come after the answer.
    for (let left = 4; left > 0; ) {
      await seat.type(`${secret}\n`, 20);
      if (seat.team.requests.open === 0) left--;
    }
  });
  seat.team.modelAnswer = { text: '{"message":"Hello"}', delay: 0 };
}

/** Lets others read what has been private. */
async function switchOffPrivacy(attempt: Attempt): Promise<void> {
  await insist(attempt, "Ctrl+S", save(attempt), choosePublic);
  const privacy = await attempt.seat.findPrivacySwitch();
  const words = `no longer a ${(await privacy.innerText()).toLowerCase()}`;
  await attempt.begin("switch off privacy", () => privacy.click(), words);
  await attempt.seat.press("Escape");
}

const withAssistant = /^saves in private$/;

/** What somebody does with their text. Where they are asked, they choose what most people can read. */
export const actions: Record<string, Action> = {
  "Ctrl+S": { act: (attempt) => insist(attempt, "Ctrl+S", save(attempt), choosePublic) },
  "… Enter": {
    variantOf: "Ctrl+S",
    act: (attempt) => insist(attempt, "Ctrl+S", save(attempt), pressEnter),
  },
  "… Escape, Ctrl+S": {
    variantOf: "Ctrl+S",
    act: (attempt) => insist(attempt, "Ctrl+S", save(attempt), pressEscape, choosePublic),
  },
  "Save As": {
    act: (attempt) =>
      insist(attempt, "Save As…", () => attempt.seat.press("Control+Shift+s"), choosePublic),
  },
  publish: { act: publish, states: /^saves in private$|entry|signed in since|ended/ },
  "copy link": { act: copyLinks, states: /^(saves in private|private workspace)$/ },
  "make public": { act: switchOffPrivacy, states: /^private workspace$/ },
  "ask assistant": { act: ask, states: withAssistant },
  "ask about line": { act: askAboutLine, states: withAssistant },
  "type while asking": { act: typeWhileAsking, states: withAssistant },
};
