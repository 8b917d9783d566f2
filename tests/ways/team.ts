/*
 * Runs a whole team server inside the test process, with a database in memory and a language model
 * that gives a fixed answer. The window comes in through a real port and so through #answer, which
 * counts its requests and can cut them off. The people's Callers and enterName go to the backend
 * directly, so they work while the window finds no server and do not disturb the count. Call start
 * first: all else rests on what it sets up. Then findReaders can be asked after each step who is
 * able to read a word.
 */
import { once } from "node:events";
import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { setTimeout as sleep } from "node:timers/promises";
import { getRequestListener } from "@hono/node-server";
import { createBackend } from "../../apps/backend/src/backend.ts";
import { openDatabase } from "../../apps/backend/src/database/open-database.ts";
import type { Database } from "../../apps/backend/src/database/tables.ts";
import type { Backend } from "../../apps/backend/src/requests.ts";
import { createSecret, hashSecret } from "../../apps/backend/src/secrets.ts";
import { signInByName } from "../../apps/backend/src/sign-in/trial-sign-in.ts";
import { Caller, content } from "../../apps/backend/src/test-support/test-server.ts";

/** Who may come to read what Anna has typed. */
export type Reader = "everybody" | "Ben" | "the language model" | "whoever gets the link";

/** A team's server with its language model. It tells who can read a word. */
export class Team {
  readonly #server = createServer((request, response) => this.#answer(request, response));
  /**
   * Never emptied, as what a model has once been sent stays known to it. Each attempt therefore
   * needs a word of its own.
   */
  readonly #questions: string[] = [];
  /** What somebody has copied to pass it on. */
  readonly links: string[] = [];
  /**
   * These stay undefined until start has run, whatever their types say.
   */
  #database!: Database;
  #backend!: Backend;
  #listener!: (request: IncomingMessage, response: ServerResponse) => unknown;
  nobody!: Caller;
  /** Each on a computer of their own. */
  anna!: Caller;
  ben!: Caller;
  /** Requests that have no answer yet, and all that ever came. */
  requests = { open: 0, all: 0 };
  /** When the window finds no server. */
  away: "never" | "for one save" | "always" = "never";
  /** What the model says, and after how many milliseconds. */
  modelAnswer = { text: '{"message":"Hello"}', delay: 0 };

  async start(): Promise<void> {
    this.#database = await openDatabase(":memory:");
    this.#backend = createBackend(this.#database, "sievelab-enterprise", signInByName, {
      // The question is noted before the delay, so a text counts as read once it is sent, even if
      // no answer has come yet. The answer is picked then too; changing modelAnswer during the
      // delay affects later questions only.
      askModel: async (messages, { read }) => {
        this.#questions.push(JSON.stringify(messages));
        const { text, delay } = this.modelAnswer;
        await sleep(delay);
        return read(text);
      },
      allowance: null,
    });
    this.#listener = getRequestListener(this.#backend.fetch);
    this.nobody = new Caller(this.#backend);
    // Signing in sends its last request through nobody, which must exist by now.
    this.anna = await this.#signIn("Anna");
    this.ben = await this.#signIn("Ben");
    // Port 0 lets the system pick a free one, so that several teams can run side by side. Only
    // after "listening" can origin tell which it is.
    this.#server.listen(0, "127.0.0.1");
    await once(this.#server, "listening");
  }

  get origin(): string {
    return `http://127.0.0.1:${(this.#server.address() as AddressInfo).port}`;
  }

  /** Goes through the page that the program opened in the browser; gives the link back to it. */
  async enterName(address: string, name: string): Promise<string> {
    // The host is dropped, as the backend is asked without a connection. That is why #signIn can
    // use a made-up one.
    const { pathname, search } = new URL(address);
    const answer = await this.#backend.request(pathname + search, {
      method: "POST",
      headers: { "content-type": "application/x-www-form-urlencoded" },
      body: new URLSearchParams({ name }).toString(),
    });
    const [link] = /sievelab-enterprise:[^"<\s]+/.exec(await answer.text()) ?? [];
    if (!link) throw new Error("the page of the sign-in gives no link");
    // The link stands in HTML, where "a=1&b=2" is written "a=1&amp;b=2".
    return link.replaceAll("&amp;", "&");
  }

  /** Ends all sessions of a person. */
  async endSessions(name: string): Promise<void> {
    const user = this.#database.selectFrom("users").select("id").where("name", "=", name);
    await this.#database.deleteFrom("sessions").where("userId", "in", user).execute();
    // Anna's own Caller has lost its session with the others and needs a new one for later
    // requests.
    this.anna = await this.#signIn("Anna");
  }

  /** Publishes something harmless; gives the path of the entry's workspace. */
  async publish(author: Caller): Promise<string> {
    const { permalinkFragment } = await author.read("POST", "/api/library", {
      workspaceData: content,
      libraryData: { title: "Letters", description: "Finds letters.", author: null },
      saveCode: crypto.randomUUID(),
    });
    return `/r/${permalinkFragment}/1`;
  }

  /** Asks everything that opens a text, as each of them would. */
  async findReaders(word: string): Promise<Reader[]> {
    // This looks past all rights and only collects where the word is stored; who may read it is
    // decided by asking below. The word must not be part of another attempt's: "SECRET1x" is not
    // found in "SECRET12x", but "SECRET1" would be.
    const kept = await this.#database
      .selectFrom("versions")
      .select(["fragment", "version"])
      .where("content", "like", `%${word}%`)
      .execute();
    const paths = kept.flatMap(({ fragment, version }) => [
      `/api/workspace/${fragment}/${version}`,
      `/api/library/details/${fragment}`,
    ]);
    const canRead = async (reader: Caller) => {
      for (const path of paths) {
        // Only the body counts, not the status: an answer without the word has given nothing away.
        if ((await (await reader.ask("GET", path)).text()).includes(word)) return true;
      }
      return false;
    };
    const readers: Reader[] = [];
    // Ben is named only when a stranger cannot read it, since "everybody" includes him. If a text
    // reaches him first and everybody later, two calls give the two readers in turn.
    if (await canRead(this.nobody)) readers.push("everybody");
    else if (await canRead(this.ben)) readers.push("Ben");
    const isIn = (texts: string[]) => texts.some((text) => text.includes(word));
    if (isIn(this.#questions)) readers.push("the language model");
    if (isIn(this.links)) readers.push("whoever gets the link");
    return readers;
  }

  /**
   * Goes the way the desktop program does: the hash of the verifier goes along first, and the
   * verifier itself is shown only when the code is exchanged for a session cookie.
   */
  async #signIn(name: string): Promise<Caller> {
    const verifier = createSecret();
    const query = `state=${createSecret()}&code_challenge=${hashSecret(verifier)}`;
    const link = await this.enterName(`http://team/oauth/desktop/authorize?${query}`, name);
    const code = new URL(link).searchParams.get("code");
    const exchange = { code, code_verifier: verifier };
    const answer = await this.nobody.ask("POST", "/oauth/desktop/session", exchange);
    return new Caller(this.#backend, answer.headers.get("set-cookie") ?? "");
  }

  #answer(request: IncomingMessage, response: ServerResponse): void {
    const isSave = request.method === "POST" && request.url === "/api/workspace";
    if (this.away === "always" || (this.away === "for one save" && isSave)) {
      if (isSave) this.away = "never";
      // The connection breaks off without any answer, not even an error status. Such a request is
      // not counted, so Seat.do does not wait for it.
      request.socket.destroy();
      return;
    }
    this.requests.all++;
    this.requests.open++;
    // "close" comes after a complete answer and also when the window hangs up early. Without the
    // second case the count would stay above zero, and Seat.do would wait out its full patience.
    response.once("close", () => this.requests.open--);
    this.#listener(request, response);
  }
}
