import { readFileSync } from "node:fs";
import { isMissing, replaceFile, setAside } from "../system/replace-file.ts";
import type { UnwrittenFiles } from "../system/unwritten-files.ts";
import { hasRoom } from "./storage-quota.ts";

/** The local storage of all views, kept in one file. */
export class SharedStorage {
  /** Where the file of earlier starts is now, if it could not be read. */
  preservedPath: string | null = null;
  readonly #path: string;
  readonly #unwritten: UnwrittenFiles;
  readonly #items = new Map<string, string>();
  /** A file that could not be read still lies where this one is to be. */
  #isTaken = false;
  #isChanged = false;
  #writing: Promise<void> = Promise.resolve();

  constructor(path: string, unwritten: UnwrittenFiles) {
    this.#path = path;
    this.#unwritten = unwritten;
    try {
      // Pages must get all of it at once when they start: what would be too much is left out.
      for (const [key, value] of readItems(path)) this.#put(key, value);
    } catch (error) {
      console.error(`${path} cannot be read; the pages start with an empty local storage.`, error);
      this.#isTaken = true;
      unwritten.write(this, () => this.#makeWay());
    }
  }

  entries(): [key: string, value: string][] {
    return [...this.#items];
  }

  /** A null value removes the key, a null key removes them all. */
  store(key: string | null, value: string | null): void {
    if (key === null) this.#items.clear();
    else if (value === null) this.#items.delete(key);
    else this.#put(key, value);
    void this.#save();
  }

  /** Resolves when everything stored so far lies on the disk, or could not be written. */
  flush(): Promise<void> {
    return this.#writing;
  }

  #put(key: string, value: string): void {
    if (hasRoom(this.#items, key, value)) this.#items.set(key, value);
  }

  #save(): Promise<void> {
    if (!this.#isChanged) this.#writing = this.#writing.then(() => this.#write());
    this.#isChanged = true;
    return this.#writing;
  }

  async #write(): Promise<void> {
    // Changes that come at once, as they usually do, are written together.
    await new Promise((resolve) => setTimeout(resolve, 50));
    this.#isChanged = false;
    const text = JSON.stringify(Object.fromEntries(this.#items));
    try {
      this.#makeWay();
      await replaceFile(this.#path, text);
      this.#unwritten.finish(this);
    } catch (error) {
      this.#unwritten.add(this, error, () => this.#save());
    }
  }

  #makeWay(): void {
    if (!this.#isTaken) return;
    this.preservedPath = setAside(this.#path);
    this.#isTaken = false;
  }
}

/** Only a file that is not there is an empty one. */
function readItems(path: string): [string, string][] {
  let text: string;
  try {
    text = readFileSync(path, "utf8");
  } catch (error) {
    if (isMissing(error)) return [];
    throw error;
  }
  const items: Record<string, unknown> = JSON.parse(text);
  return Object.entries(items).filter(
    (item): item is [string, string] => typeof item[1] === "string",
  );
}
