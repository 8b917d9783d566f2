import { EDITOR_ORIGIN } from "@sievelab/shared";
import { createDeferred } from "../app/deferred.ts";

type Settings = Record<string, unknown>;

/** The user's settings as the shell page publishes them; this program only passes them on. */
export class PublishedSettings {
  #settings: Settings | null = null;
  #known = createDeferred();
  /** Where the user wants new tabs. */
  newTabUrl = `${EDITOR_ORIGIN}/`;

  get areKnown(): boolean {
    return this.#settings !== null;
  }

  /** Resolves as soon as the shell page has told them. */
  async get(): Promise<Settings> {
    while (!this.#settings) await this.#known.promise;
    return this.#settings;
  }

  set(settings: Settings): void {
    this.#settings = settings;
    this.#known.resolve();
  }

  /** The shell page loads anew, and may tell others. */
  forget(): void {
    this.#settings = null;
    this.#known = createDeferred();
  }
}
