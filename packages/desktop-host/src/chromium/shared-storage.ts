import { readFileSync, renameSync } from "node:fs";
import { replaceFile } from "../system/replace-file.ts";
import { hasRoom } from "./storage-quota.ts";

/** The local storage of all views, kept in one file. */
export class SharedStorage {
  readonly #path: string;
  readonly #items = new Map<string, string>();
  #isChanged = false;
  #writing: Promise<void> = Promise.resolve();

  constructor(path: string) {
    this.#path = path;
    // Pages must get all of it at once when they start: what would be too much is left out.
    for (const [key, value] of readItems(path)) this.#put(key, value);
  }

  entries(): [key: string, value: string][] {
    return [...this.#items];
  }

  /** A null value removes the key, a null key removes them all. */
  store(key: string | null, value: string | null): void {
    if (key === null) this.#items.clear();
    else if (value === null) this.#items.delete(key);
    else this.#put(key, value);
    if (this.#isChanged) return;
    this.#isChanged = true;
    this.#writing = this.#writing.then(() => this.#write());
  }

  /** Resolves when everything stored so far lies on the disk. */
  flush(): Promise<void> {
    return this.#writing;
  }

  #put(key: string, value: string): void {
    if (hasRoom(this.#items, key, value)) this.#items.set(key, value);
  }

  async #write(): Promise<void> {
    // Changes that come at once, as they usually do, are written together.
    await new Promise((resolve) => setTimeout(resolve, 50));
    this.#isChanged = false;
    const text = JSON.stringify(Object.fromEntries(this.#items));
    try {
      await replaceFile(this.#path, text);
    } catch (error) {
      console.error("The pages' local storage could not be saved.", error);
    }
  }
}

function readItems(path: string): [string, string][] {
  let text: string;
  try {
    text = readFileSync(path, "utf8");
  } catch {
    return [];
  }
  try {
    const items: Record<string, unknown> = JSON.parse(text);
    return Object.entries(items).filter(
      (item): item is [string, string] => typeof item[1] === "string",
    );
  } catch {
    console.error(`${path} is damaged; the pages start with an empty local storage.`);
    renameSync(path, `${path}.damaged`);
    return [];
  }
}
