import { EMPTY_TEXTS, toSavedTexts, type WorkspaceContent } from "@sievelab/schemas";
import { afterAll, beforeAll, describe } from "vitest";
import type { ChatMessage } from "../assistant/chat-model.ts";
import { createBackend } from "../backend.ts";
import { openDatabase } from "../database/open-database.ts";
import type { Database } from "../database/tables.ts";
import type { Backend } from "../requests.ts";
import { createSecret, hashSecret } from "../secrets.ts";
import { readDesktopRequest, type SignInPages } from "../sign-in/desktop-sign-in.ts";
import { startPostgres } from "./start-postgres.ts";

/** A pattern with some texts, as the pages save it. */
export const content: WorkspaceContent = {
  editorMode: "match",
  ...toSavedTexts({
    ...EMPTY_TEXTS,
    regex: "a+\0",
    flags: "g",
    delimiter: "/",
    flavor: "pcre2",
  }),
  testStrings: [{ name: null, value: "caat \ud800", disabled: false }],
  unitTests: [],
};

/** The first letters of the state name the person, so that tests need no page. */
const signInByState: SignInPages = (backend, finish) => {
  backend.get("/oauth/desktop/authorize", async (context) => {
    const request = readDesktopRequest(context);
    const name = request.state.replace(/-.*/, "");
    const identity = { provider: "test", subject: name, name, email: null };
    return context.redirect(await finish(request, identity));
  });
};

/** Somebody who asks the server, with a session or without one. */
export class Caller {
  readonly #backend: Backend;
  readonly cookie: string;

  constructor(backend: Backend, cookie = "") {
    this.#backend = backend;
    this.cookie = cookie;
  }

  async ask(method: string, path: string, data?: unknown): Promise<Response> {
    const body = data === undefined ? null : JSON.stringify(data);
    return this.#backend.request(path, { method, headers: { cookie: this.cookie }, body });
  }

  /** Gives the JSON of an answer; tests know its form. */
  async read(method: string, path: string, data?: unknown) {
    return (await this.ask(method, path, data)).json();
  }

  /** Saves a workspace, a new one unless `more` names another. */
  save(more: object = {}) {
    return this.read("POST", "/api/workspace", { permalinkFragment: null, ...content, ...more });
  }
}

/** A server without a port, on a database of its own. */
export class TestServer {
  database!: Database;
  backend!: Backend;
  nobody!: Caller;
  /** Stands for the assistant's model. */
  askModel: (messages: readonly ChatMessage[]) => Promise<string> = async () =>
    '{"message":"Hello"}';

  async open(address: string): Promise<void> {
    this.database = await openDatabase(address);
    this.backend = createBackend(this.database, "sievelab", signInByState, {
      askModel: async (messages, { read }) => read(await this.askModel(messages)),
      allowance: { day: 4, month: 100 },
    });
    this.nobody = new Caller(this.backend);
  }

  /** Gives what the desktop program trades for a session. */
  async getCode(name: string) {
    const verifier = createSecret();
    const state = `${name}-${createSecret()}`.slice(0, 43);
    const query = `state=${state}&code_challenge=${hashSecret(verifier)}`;
    const answer = await this.nobody.ask("GET", `/oauth/desktop/authorize?${query}`);
    const link = new URL(answer.headers.get("location") ?? "");
    return { code: link.searchParams.get("code"), code_verifier: verifier };
  }

  async signIn(name: string): Promise<Caller> {
    const answer = await this.nobody.ask(
      "POST",
      "/oauth/desktop/session",
      await this.getCode(name),
    );
    return new Caller(this.backend, answer.headers.get("set-cookie") ?? "");
  }

  async signInModerator(name: string): Promise<Caller> {
    const caller = await this.signIn(name);
    await this.database
      .updateTable("users")
      .set({ isModerator: 1 })
      .where("name", "=", name)
      .execute();
    return caller;
  }
}

/** Runs the same tests on each kind of database; every file of tests has its own. */
export function describeOnEachDatabase(define: (server: TestServer) => void): void {
  describe.each(["SQLite", "PostgreSQL"])("on %s", (kind) => {
    const server = new TestServer();
    let stop = () => {};
    beforeAll(async () => {
      if (kind === "SQLite") return server.open(":memory:");
      const postgres = startPostgres();
      stop = postgres.stop;
      await server.open(postgres.address);
    }, 60_000);
    afterAll(async () => {
      await server.database?.destroy();
      stop();
    });
    define(server);
  });
}
