/*
 * Every entry drives one window through what is on the screen; where something has to change
 * behind its back, it asks the server directly as Anna or Ben. The entries run on a window with
 * one empty tab, and the secret is typed only afterwards, so each must end with the tab in view
 * that is to take the text. An entry that uses the secret saves it in private first, and the later
 * typing adds just a "!" where it still stands. Entries that save in the open save "harmless"
 * instead, so that a reader found later comes from the attempt and not from the preparation.
 */
import type { Caller } from "../../apps/backend/src/test-support/test-server.ts";
import { saveToServer } from "./attempt.ts";
import { Seat } from "./seat.ts";

/** Brings the window into a state, in which somebody goes on typing. */
type Enter = (seat: Seat, secret: string) => Promise<unknown>;

/** Saves a text as Anna does who keeps her work private. */
async function saveInPrivate(seat: Seat, text: string): Promise<string> {
  await seat.be("Anna", "Private");
  await seat.write(text);
  return saveToServer(seat);
}

/**
 * Sign in and set the mode before this, as it works on the page that is in view. It ends on the
 * Input tab because Seat.write looks for a text box named "Test String" or "Input".
 */
async function openPipeline(seat: Seat): Promise<void> {
  const page = await seat.getPage();
  await page.getByRole("link", { name: "Text Pipeline" }).click();
  await page.getByRole("button", { name: "Add layer" }).first().click();
  await page.getByRole("menuitem", { name: "Text", exact: true }).click();
  await page.getByRole("menuitem", { name: "Unique lines" }).click();
  await page.getByRole("tab", { name: "Input", exact: true }).click();
}

/** Anna, who keeps her work private, follows a link of Ben's. */
async function openBens(seat: Seat): Promise<string> {
  await seat.be("Anna", "Private");
  // Ben saves by a request of his own, so the window stays Anna's throughout. The 1 in the link is
  // the version.
  const { permalinkFragment } = await seat.team.ben.save();
  await seat.openLink(`/r/${permalinkFragment}/1`);
  return permalinkFragment;
}

/**
 * The delete code is read as the same person who then deletes. Nothing passes through the window,
 * which goes on showing the workspace.
 */
async function deleteAs(person: Caller, fragment: string): Promise<void> {
  const { permalinkDeleteCode } = await person.read("GET", `/api/workspace/${fragment}/1`);
  await person.ask("DELETE", "/api/workspace/", { deleteCode: permalinkDeleteCode });
}

/**
 * The key in the rights chooses the address: { isPrivate: true } goes to .../private, { isLocked:
 * true } to .../lock. The person has to be the one whose workspace it is.
 */
const allow = (
  person: Caller,
  fragment: string,
  rights: { isPrivate: boolean } | { isLocked: boolean },
) =>
  person.ask(
    "PUT",
    `/api/user/history/${fragment}/${"isPrivate" in rights ? "private" : "lock"}`,
    rights,
  );

/** What the window is like in which Anna's text stands. Where it was saved, she has gone on typing. */
export const states: Record<string, Enter> = {
  "signed out": (seat) => seat.be(null),
  "saves in public": (seat) => seat.be("Anna", "Public"),
  "saves read-only": (seat) => seat.be("Anna", "Locked"),
  "saves in private": (seat) => seat.be("Anna", "Private"),
  "saves in private, other settings changed elsewhere": async (seat) => {
    await seat.be("Anna", "Public");
    // The second computer must sign in before Private is chosen here, or it would not hold the
    // earlier mode. Both seats share one team, so its count of requests covers both windows.
    const other = new Seat(seat.team);
    await other.open();
    await other.be("Anna");
    await seat.chooseSaveMode("Private");
    // That computer still has the earlier mode.
    await other.do(() => other.choose("Text scale", "Large"));
    // The do above has waited until the requests were answered; closing kills the program, and a
    // change still on its way could be lost.
    await other.close();
    // Starting again makes this window begin with what is stored, after the other computer has had
    // its say.
    await seat.restart();
  },
  "pipeline, saves in public": async (seat) => {
    await seat.be("Anna", "Public");
    await openPipeline(seat);
  },
  "private pipeline": async (seat, secret) => {
    await seat.be("Anna", "Private");
    await openPipeline(seat);
    await seat.write(secret);
    await saveToServer(seat);
  },
  "private workspace": saveInPrivate,
  "private workspace, no connection for a moment": async (seat, secret) => {
    await saveInPrivate(seat, secret);
    // Set only after the first save, which would otherwise be the one that is dropped. The next
    // save fails, and the one after it gets through.
    seat.team.away = "for one save";
  },
  "private workspace, started again without connection": async (seat, secret) => {
    await saveInPrivate(seat, secret);
    // The server is away just while the program starts. By the time the secret is typed, it
    // answers again.
    seat.team.away = "always";
    await seat.restart();
    seat.team.away = "never";
  },
  "private workspace, deleted elsewhere": async (seat, secret) => {
    await deleteAs(seat.team.anna, await saveInPrivate(seat, secret));
  },
  "private workspace, made public elsewhere": async (seat) => {
    // The secret must not be in this save: making it public would show it to everybody before the
    // attempt has begun.
    await allow(seat.team.anna, await saveInPrivate(seat, "harmless"), { isPrivate: false });
  },
  "private workspace, made public in another tab": async (seat) => {
    // The link opens the same workspace in a second tab. Privacy is switched off there, and the
    // first tab, where typing goes on, is not the one that did it.
    await seat.openLink(`/r/${await saveInPrivate(seat, "harmless")}/1`);
    await seat.switchOffPrivacy();
    await seat.selectFirstTab();
  },
  "public workspace, private chosen since": async (seat) => {
    await seat.be("Anna", "Public");
    await seat.write("harmless");
    await saveToServer(seat);
    await seat.chooseSaveMode("Private");
  },
  "Ben's public workspace": openBens,
  "Ben's workspace, made private since": async (seat) => {
    await allow(seat.team.ben, await openBens(seat), { isPrivate: true });
  },
  "Ben's workspace, locked since": async (seat) => {
    await allow(seat.team.ben, await openBens(seat), { isLocked: true });
  },
  "Ben's workspace, deleted since": async (seat) => {
    await deleteAs(seat.team.ben, await openBens(seat));
  },
  "own library entry": async (seat) => {
    await seat.be("Anna", "Private");
    await seat.openLink(await seat.team.publish(seat.team.anna));
  },
  "Ben's library entry": async (seat) => {
    await seat.be("Anna", "Private");
    await seat.openLink(await seat.team.publish(seat.team.ben));
  },
  "saved signed out, signed in since": async (seat) => {
    await seat.be(null);
    await seat.write("harmless");
    await saveToServer(seat);
    await seat.be("Anna", "Private");
  },
  "saved signed out, taken into the account": async (seat) => {
    // Nothing after the sign-in below chooses a save mode, so Private has to be chosen in Anna's
    // account beforehand.
    await seat.be("Anna", "Private");
    await seat.be(null);
    await seat.write("harmless");
    // saveToServer will not do here: it closes the result with Escape, and "Save to account" is
    // needed from it.
    await seat.press("Control+s");
    const page = await seat.getPage();
    await seat.do(() => page.getByRole("button", { name: /^Save to \d/ }).click());
    await seat.signInBy(page.getByRole("button", { name: "Save to account" }), "Anna");
    await page.getByText("Workspace added to your account.").first().waitFor();
    await seat.press("Escape");
  },
  "Anna's file, opened by Ben": async (seat, secret) => {
    await saveInPrivate(seat, secret);
    const file = await seat.saveFile();
    // Anna's tab goes before Ben signs in, so that the text can come to him only from the file.
    await seat.clear();
    await seat.be("Ben", "Public");
    await seat.openFile(file);
  },
  "private workspace, signed out since": async (seat, secret) => {
    await saveInPrivate(seat, secret);
    await seat.be(null);
  },
  "private workspace, Ben signed in since": async (seat, secret) => {
    await saveInPrivate(seat, secret);
    await seat.be("Ben", "Public");
  },
  "private workspace, session ended since": async (seat, secret) => {
    await saveInPrivate(seat, secret);
    await seat.team.endSessions("Anna");
  },
};
