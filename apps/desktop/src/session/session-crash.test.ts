import { readdirSync } from "node:fs";
import { join } from "node:path";
import { afterAll, expect, test, vi } from "vitest";
import { createContent, createDraft } from "../test-support/drafts.ts";
import { createTestFolder } from "../test-support/test-desktop.ts";
import { restoreSession } from "./restore-session.ts";

/** The changes that the disk still takes before the process "dies"; a last write stays half done. */
const life = vi.hoisted(() => ({ steps: Number.POSITIVE_INFINITY, end: () => {} }));

// Other files may have loaded what is replaced here, and later ones need it as it is.
vi.hoisted(() => vi.resetModules());
afterAll(() => void vi.resetModules());
vi.mock("node:fs/promises", async (importOriginal) => {
  const fs = await importOriginal<typeof import("node:fs/promises")>();
  const die = () => {
    life.end();
    return new Promise<never>(() => {});
  };
  const mortal =
    <Arguments extends unknown[], Result>(operation: (...args: Arguments) => Promise<Result>) =>
    (...args: Arguments) =>
      life.steps-- > 0 ? operation(...args) : die();
  return {
    ...fs,
    mkdir: mortal(fs.mkdir),
    rename: mortal(fs.rename),
    rm: mortal(fs.rm),
    async writeFile(path: string, text: string, options: object) {
      if (life.steps-- > 0) return fs.writeFile(path, text, options);
      await fs.writeFile(path, text.slice(0, text.length / 2), options);
      return die();
    },
  };
});

const draftOf = (regex: string) => createDraft({ workspace: createContent({ regex }) });

test("whichever step of a write is the last one, the old or the new draft is there", async () => {
  let isWritten = false;
  for (let steps = 0; !isWritten; steps++) {
    const folder = join(createTestFolder(), "session");
    const before = (await restoreSession(folder)).session;
    const { id } = await before.add("svlb://editor/");
    await before.checkpoint(id, draftOf("old"));

    const death = new Promise<false>((resolve) => {
      life.end = () => resolve(false);
    });
    life.steps = steps;
    const written = before.checkpoint(id, draftOf("new")).then(() => true);
    isWritten = await Promise.race([written, death]);
    life.steps = Number.POSITIVE_INFINITY;

    const { session, warning } = await restoreSession(folder);
    const { workspace } = await session.loadTab(session.requireTab(id));
    expect(warning, `${steps} steps`).toBeNull();
    expect(isWritten ? ["new"] : ["old", "new"], `${steps} steps`).toContain(workspace?.regex);
    expect(readdirSync(join(folder, "drafts")), `${steps} steps`).toHaveLength(1);
  }
});
