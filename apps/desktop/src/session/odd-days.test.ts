import { AsyncLocalStorage } from "node:async_hooks";
import { createHash } from "node:crypto";
import { existsSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from "node:fs";
import { join, relative } from "node:path";
import { afterAll, expect, test, vi } from "vitest";
import { createContent, createDraft } from "../test-support/drafts.ts";
import { createTestFolder } from "../test-support/test-desktop.ts";
import { restoreSession } from "./restore-session.ts";
import { getDrafts, type SessionState } from "./session-records.ts";
import type { SessionStore } from "./session-store.ts";

/** One start of the program, as the disk sees it. */
interface Life {
  /** The changes that it still makes before it is killed; the last write stays half done. */
  steps: number;
  isDiskFull: boolean;
  end: () => void;
}

const lives = vi.hoisted(() => {
  // Other files may have loaded what is replaced here, and later ones need it as it is.
  vi.resetModules();
  return { current: null as AsyncLocalStorage<Life> | null };
});
afterAll(() => void vi.resetModules());
vi.mock("node:fs/promises", async (importOriginal) => {
  const fs = await importOriginal<typeof import("node:fs/promises")>();
  // On a busy computer the threads of the others take most of the time.
  const now = await vi.importActual<typeof import("node:fs")>("node:fs");
  const takeStep = () => {
    const life = lives.current?.getStore();
    if (!life || life.steps-- > 0) return null;
    life.end();
    return new Promise<never>(() => {});
  };
  const mortal =
    <Arguments extends unknown[], Result>(operation: (...args: Arguments) => Result) =>
    async (...args: Arguments) =>
      (await takeStep()) ?? operation(...args);
  return {
    ...fs,
    mkdir: mortal(now.mkdirSync),
    rename: mortal(now.renameSync),
    rm: mortal(now.rmSync),
    link: mortal(now.linkSync),
    readdir: async (path: string) => now.readdirSync(path),
    // Nothing here loses its power: flushing would only take time.
    open: async (path: string) => {
      const stats = now.statSync(path);
      const readFile = async () => now.readFileSync(path, "utf8");
      return { stat: async () => stats, readFile, sync: async () => {}, close: async () => {} };
    },
    async writeFile(path: string, contents: string | Uint8Array[]) {
      const bytes = typeof contents === "string" ? Buffer.from(contents) : Buffer.concat(contents);
      const end = takeStep();
      const isFull = lives.current?.getStore()?.isDiskFull;
      const isWhole = !end && !isFull;
      now.writeFileSync(path, isWhole ? bytes : bytes.subarray(0, bytes.length / 2));
      if (end) await end;
      if (isFull) throw Object.assign(new Error("ENOSPC"), { code: "ENOSPC" });
    },
  };
});

const life = new AsyncLocalStorage<Life>();
lives.current = life;

/** A running program, with the text that the person last saw or typed in each of its tabs. */
interface Program {
  name: string;
  life: Life;
  session: SessionStore;
  texts: Map<string, string>;
  /** What is true of its changes once the disk has room for them. */
  unwritten: (() => void)[];
}

/** The days of a person with one folder; what happens on them depends on the seed alone. */
class OddDays {
  readonly #folder = join(createTestFolder(), "session");
  readonly #trace: string[] = [];
  #seed: number;
  #starts = 0;
  #typed = 0;
  /** The texts that nobody closed or replaced. After a kill, or on a full disk, it is one of several. */
  #owed: string[][] = [];
  /** Texts that were closed or replaced once. From a backup they may come back, and go again. */
  readonly #gone = new Set<string>();
  /** Texts of which a killed program, or one on a full disk, couldn't say whether they are there. */
  readonly #unsure = new Set<string>();
  /** Nothing but the last program has changed the folder since it looked into it. */
  #isQuiet = true;
  /** What was in the folder at the end of each day. */
  readonly #copies = new Map<string, { name: string; content: Buffer }>();

  constructor(seed: number) {
    this.#seed = seed;
  }

  async live(days: number): Promise<void> {
    for (let day = 1; day <= days; day++) {
      this.#trace.push(`day ${day}`);
      const programs = [await this.#start()];
      this.#isQuiet = true;
      if (this.#chance(0.2)) {
        programs.push(await this.#start());
        this.#isQuiet = false;
      }
      for (let act = this.#below(20); act > 0 && programs.length; act--) {
        const together = this.#chance(0.3) ? [...programs] : [this.#pick(programs)];
        const survived = await Promise.all(together.map((program) => this.#use(program)));
        for (const [place, program] of together.entries()) {
          if (!survived[place]) programs.splice(programs.indexOf(program), 1);
        }
      }
      this.#spendNight();
      if (this.#chance(0.1)) this.#useOlderVersion();
    }
  }

  /**
   * Another computer still has the version of before. It deletes at its start whatever the index doesn't
   * name, and moves everything away when it cannot read the index.
   */
  #useOlderVersion(): void {
    this.#isQuiet = false;
    this.#trace.push("  an older version starts");
    const path = join(this.#folder, "index.json");
    const drafts = join(this.#folder, "drafts");
    let index: SessionState;
    try {
      index = JSON.parse(readFileSync(path, "utf8"));
    } catch {
      renameSync(this.#folder, `${this.#folder}.unreadable-${this.#starts}`);
      return;
    }
    const named = getDrafts(index.tabs);
    if (!existsSync(drafts)) return;
    for (const file of readdirSync(drafts)) if (!named.has(file)) rmSync(join(drafts, file));
    const tab = index.tabs.find(({ snapshotFileName }) =>
      existsSync(join(drafts, snapshotFileName ?? "none")),
    );
    if (!tab?.snapshotFileName) return;
    const old = join(drafts, tab.snapshotFileName);
    const before = JSON.parse(readFileSync(old, "utf8")).regex;
    const text = `${++this.#typed}`;
    const draft = JSON.stringify(createContent({ regex: text }));
    tab.snapshotFileName = `${createHash("sha256").update(draft).digest("hex")}.json`;
    writeFileSync(join(drafts, tab.snapshotFileName), draft);
    writeFileSync(path, JSON.stringify(index));
    rmSync(old);
    this.#trace.push(`  the older version: type ${text} over ${before}`);
    this.#settle(before);
    this.#owed.push([text]);
  }

  /** Starts the program and looks for everything that the person left. */
  async #start(): Promise<Program> {
    const name = `program ${++this.#starts}`;
    const own: Life = { steps: Number.POSITIVE_INFINITY, isDiskFull: false, end: () => {} };
    if (this.#chance(0.2)) own.steps = this.#below(6);
    const started = await this.#runUntilKilled(own, () => restoreSession(this.#folder));
    if (!started) {
      this.#trace.push(`  ${name} is killed while it starts`);
      return this.#start();
    }
    own.steps = Number.POSITIVE_INFINITY;
    const { session } = started;
    const texts = new Map<string, string>();
    for (const tab of session.state.tabs) {
      // Another program may have closed it.
      const { workspace } = await session.loadTab(tab).catch(() => ({ workspace: null }));
      if (workspace) texts.set(tab.id, workspace.regex);
    }
    const seen = [...texts.values()];
    this.#trace.push(`  ${name} starts and has ${seen.join(", ") || "no text"}`);
    const lost = this.#owed.filter((either) => !either.some((text) => seen.includes(text)));
    this.#expect(
      "Lost",
      lost.filter(([text = ""]) => !this.#gone.has(text)),
    );
    if (this.#isQuiet) {
      const sure = seen.filter((text) => !this.#unsure.has(text));
      const owed = this.#owed.map((either) => either.find((text) => sure.includes(text)));
      this.#expect(
        "Closed or replaced, but back",
        sure.filter((text) => !owed.includes(text)),
      );
      // Each has two names.
      const files = this.#listFiles().filter((name) => name.includes("/"));
      this.#expect("Needless", files.slice(2 * seen.length));
    }
    for (const either of this.#owed) {
      const last = either.findLast((text) => seen.includes(text));
      for (const text of either) if (text !== last) this.#gone.add(text);
    }
    this.#owed = seen.map((text) => [text]);
    this.#unsure.clear();
    return { name, life: own, session, texts, unwritten: [] };
  }

  /** Does one thing in a program; false when it is killed meanwhile. */
  async #use({ name, life: own, session, texts, unwritten }: Program): Promise<boolean> {
    own.isDiskFull = this.#chance(0.1);
    if (this.#chance(0.1)) own.steps = this.#below(8);
    const { tabs } = session.state;
    const id = tabs.length ? this.#pick(tabs).id : null;
    /** `change` is what holds once the action is on the disk, and `doubt` what does until then. */
    const act = async (
      what: string,
      action: () => Promise<unknown>,
      change = () => {},
      doubt = () => {},
    ) => {
      const line = this.#trace.push(`  ${name}: ${what}`) - 1;
      const end = await this.#runUntilKilled(own, () =>
        action()
          .then(() => session.save())
          .then(
            () => "done",
            () => "unwritten",
          ),
      );
      this.#trace[line] += `, ${end ?? "killed"}${own.isDiskFull ? ", disk full" : ""}`;
      unwritten.push(change);
      if (end === "done") for (const settle of unwritten.splice(0)) settle();
      else doubt();
      return end !== null;
    };

    if (id === null || (tabs.length < 5 && this.#chance(0.3))) {
      return act("new tab", () => session.add("svlb://editor/"));
    }
    const before = texts.get(id);
    const isBefore = (either: string[]) => either.includes(before ?? "");
    if (this.#chance(tabs.length > 8 ? 0.8 : 0.1)) {
      return act(
        `close ${before ?? "empty tab"}`,
        () => session.remove([id]),
        () => this.#settle(before),
        () => {
          for (const text of this.#owed.filter(isBefore).flat()) this.#unsure.add(text);
          this.#settle(before);
        },
      );
    }
    const text = `${++this.#typed}`;
    const draft = createDraft({ workspace: createContent({ regex: text }) });
    texts.set(id, text);
    return act(
      `type ${text} over ${before ?? "nothing"}`,
      () => session.checkpoint(id, draft),
      () => {
        this.#settle(before);
        this.#owed.push([text]);
      },
      () => {
        // Unless another program has replaced the old one already, one of the two is there.
        const either = this.#owed.find(isBefore);
        if (either) either.push(text);
        else this.#unsure.add(text);
      },
    );
  }

  /** The person closed or replaced a text, and those that may be on the disk in its place. */
  #settle(text: string | undefined): void {
    const isSettled = (either: string[]) => either.includes(text ?? "");
    if (text) this.#gone.add(text);
    for (const old of this.#owed.filter(isSettled).flat()) this.#gone.add(old);
    this.#owed = this.#owed.filter((either) => !isSettled(either));
  }

  /** Now and then somebody puts back files of earlier days, or the index is damaged. */
  #spendNight(): void {
    const index = join(this.#folder, "index.json");
    for (const name of this.#listFiles()) {
      const content = readFileSync(join(this.#folder, name));
      this.#copies.set(`${name} ${content}`, { name, content });
    }
    if (this.#chance(0.15)) {
      const share = this.#chance(0.5) ? 0.02 : 0.3;
      const back = [...this.#copies.values()].filter(() => this.#chance(share));
      for (const { name, content } of back) writeFileSync(join(this.#folder, name), content);
      this.#trace.push(`  ${back.length} older files are put back`);
      this.#isQuiet = false;
    }
    if (this.#chance(0.05)) {
      const isCut = this.#chance(0.5);
      this.#trace.push(`  the index is ${isCut ? "cut" : "gone"}`);
      if (isCut) writeFileSync(index, readFileSync(index).subarray(0, 100));
      else rmSync(index);
      this.#isQuiet = false;
    }
  }

  #listFiles(): string[] {
    const files = readdirSync(this.#folder, { recursive: true, withFileTypes: true });
    return files
      .filter((file) => file.isFile())
      .map((file) => relative(this.#folder, join(file.parentPath, file.name)));
  }

  /** Gives null when the program is killed before the action has ended. */
  #runUntilKilled<Result>(own: Life, action: () => Promise<Result>): Promise<Result | null> {
    const death = new Promise<null>((resolve) => {
      own.end = () => resolve(null);
    });
    return Promise.race([life.run(own, action), death]);
  }

  #expect(problem: string, none: readonly unknown[]): void {
    expect(none, `${problem}: ${none.join("; ")}\n${this.#trace.slice(-60).join("\n")}`).toEqual(
      [],
    );
  }

  /** A random number from 0 up to, but without, `limit`. */
  #below(limit: number): number {
    // The multiplier and the prime of a well-known generator.
    this.#seed = (this.#seed * 48_271) % 2_147_483_647;
    return this.#seed % limit;
  }

  #chance(share: number): boolean {
    return this.#below(1_000_000) < share * 1_000_000;
  }

  #pick<Item>(items: readonly Item[]): Item {
    return items[this.#below(items.length)]!;
  }
}

test.each([1, 2, 3, 4])("hundred odd days lose no text and keep no rubbish (%i)", async (seed) => {
  vi.spyOn(console, "warn").mockReturnValue();
  await new OddDays(seed * 7919).live(30);
});
