import { createProfile, startApplication } from "../../tests/support/application.ts";
import { DraftTexts } from "./src/session/draft-texts.ts";

export async function bench() {
  return [await benchStart(), benchPaste()];
}

const STARTS = 3;

/** The very first start has no tab to restore, and must not take much longer for that. */
async function benchStart() {
  const first: number[] = [];
  const later: number[] = [];
  for (let start = 0; start < STARTS; start++) {
    const profile = createProfile();
    first.push(await measureStart(profile.folder));
    later.push(await measureStart(profile.folder));
    profile.remove();
  }
  const [firstTime, laterTime] = [Math.min(...first), Math.min(...later)];
  return {
    name: "first tab of the very first start, of a later one",
    ratio: firstTime / laterTime,
    note: `${Math.round(firstTime)} ms, ${Math.round(laterTime)} ms`,
  };
}

async function measureStart(folder: string): Promise<number> {
  const begin = performance.now();
  const application = await startApplication(folder);
  const time = performance.now() - begin;
  await application.quit();
  return time;
}

/** The shell gets what was pasted in pieces, and no key while it is busy with them. */
function benchPaste() {
  const middle = measurePaste(1);
  const end = measurePaste(0);
  return {
    name: "taking what was pasted before a long text, behind it",
    ratio: middle / end,
    note: `${Math.round(middle)} ms, ${Math.round(end)} ms`,
  };
}

/** `following` is how many characters of the text stand behind what is pasted. */
function measurePaste(following: number): number {
  const texts = new DraftTexts();
  const name = "text";
  const piece = "2026-01-03 12:00 ".repeat(2000);
  const begin = performance.now();
  texts.change({ name, from: 0, to: null, insert: piece.repeat(100) });
  for (let count = 0; count < 500; count++) {
    const at = piece.length * (100 + count) - following;
    texts.change({ name, from: at, to: at, insert: piece });
  }
  JSON.stringify(texts.insertInto({ workspace: { longText: name } }));
  return performance.now() - begin;
}
