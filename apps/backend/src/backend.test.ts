/*
 * Sends requests to the backend and compares the answers with a table of status codes that is
 * written as text. The table is parsed once into requests, which two tests share: one sends each
 * row as four callers, the other looks for registered routes that no row covers. Further tests
 * cover refused input, the limit on bodies and what is logged when a query fails. The tests within
 * describeOnEachDatabase share one server object, so a test that moves a table has to move it
 * back. The last test stops its database and therefore opens a server of its own.
 */
import { expect, test, vi } from "vitest";
import { createSecret } from "./secrets.ts";
import { startPostgres } from "./test-support/start-postgres.ts";
import {
  type Caller,
  content,
  describeOnEachDatabase,
  TestServer,
} from "./test-support/test-server.ts";

/** What each caller gets. The names in addresses say how the owner has saved the workspace. */
const statuses = `
  GET    /api/session                      nobody 200  other 200  owner 200  moderator 200
  DELETE /api/session                      nobody 200  other 200  owner 200  moderator 200

  GET    /api/workspace/public             nobody 200  other 200  owner 200  moderator 200
  GET    /api/workspace/private            nobody 403  other 403  owner 200  moderator 403
  GET    /api/workspace/public/1           nobody 200  other 200  owner 200  moderator 200
  GET    /api/workspace/private/1          nobody 403  other 403  owner 200  moderator 403
  POST   /api/workspace?public             nobody 200  other 200  owner 200  moderator 200
  POST   /api/workspace?locked             nobody 403  other 403  owner 200  moderator 403
  POST   /api/workspace?private            nobody 403  other 403  owner 200  moderator 403
  POST   /api/workspace?entry              nobody 403  other 403  owner 200  moderator 200
  POST   /api/workspace/claim?public       nobody 401  other 403  owner 403  moderator 403
  DELETE /api/workspace/1                  nobody 404  other 404  owner 404  moderator 404
  DELETE /api/workspace/                   nobody 404  other 404  owner 404  moderator 404

  GET    /api/user/history/all/1           nobody 401  other 200  owner 200  moderator 200
  GET    /api/user/tags                    nobody 401  other 200  owner 200  moderator 200
  GET    /api/user/settings                nobody 401  other 200  owner 200  moderator 200
  PUT    /api/user/settings                nobody 401  other 200  owner 200  moderator 200
  PUT    /api/user/favorite/public         nobody 401  other 200  owner 200  moderator 200
  PUT    /api/user/favorite/private        nobody 401  other 403  owner 200  moderator 403
  PUT    /api/user/history/public/title    nobody 401  other 200  owner 200  moderator 200
  PUT    /api/user/history/private/tags    nobody 401  other 403  owner 200  moderator 403
  PUT    /api/user/history/public/private  nobody 401  other 403  owner 200  moderator 403
  PUT    /api/user/history/public/lock     nobody 401  other 403  owner 200  moderator 403
  PUT    /api/user/history/entry/lock      nobody 401  other 403  owner 403  moderator 403
  DELETE /api/user                         nobody 401  other 200  owner 200  moderator 200

  GET    /api/library                      nobody 200  other 200  owner 200  moderator 200
  GET    /api/library/details/entry        nobody 200  other 200  owner 200  moderator 200
  GET    /api/library/details/public       nobody 404  other 404  owner 404  moderator 404
  POST   /api/library                      nobody 401  other 200  owner 200  moderator 200
  PATCH  /api/library/entry                nobody 401  other 403  owner 200  moderator 200
  POST   /api/library/entry/vote           nobody 401  other 200  owner 200  moderator 200
  POST   /api/library/entry/star           nobody 401  other 403  owner 403  moderator 200
  DELETE /api/library/entry                nobody 401  other 403  owner 200  moderator 200

  GET    /api/quiz/tasks                   nobody 401  other 200  owner 200  moderator 200
  POST   /api/quiz/verify/1                nobody 401  other 200  owner 200  moderator 200
  GET    /api/quiz/statistics/1            nobody 401  other 200  owner 200  moderator 200

  GET    /api/assistant/usage              nobody 401  other 200  owner 200  moderator 200
  POST   /api/assistant/regex              nobody 401  other 200  owner 200  moderator 200
  POST   /api/assistant/pipeline           nobody 401  other 200  owner 200  moderator 200

  POST   /api/redos                        nobody 200  other 200  owner 200  moderator 200
`;

/**
 * Blank lines don't match, as a row needs a method, a path with a leading slash and the callers
 * from "nobody" on. Each inner match is an array of one text, which join turns into that text. The
 * spaces between the columns are lost on the way, so the first row expects "nobody 200, other 200,
 * owner 200, moderator 200", just as the test below writes it.
 */
const requests = [...statuses.matchAll(/(\w+) +(\/\S+) +(nobody.*)/g)].map(
  ([, method = "", path = "", callers = ""]) => ({
    method,
    path,
    expected: [...callers.matchAll(/\w+ \d+/g)].join(", "),
  }),
);

const texts = { title: "Title", description: "Text", author: null };

const analysis = {
  pattern: "a+b",
  parserOptions: { flavor: "pcre2", flags: "", delimiter: "/" },
  redosOptions: { minimumSeverity: "low" },
};

const question = {
  ...{ prompt: "a", selections: [], expectedOutput: null },
  ...{ conversation: null, latestCandidate: null },
  context: {
    ...{ regex: "a", flags: "", flavor: "pcre2", delimiter: "/", tests: [], testStrings: [] },
    ...{ layers: [], scope: null, defaultFlavor: "pcre2" },
  },
};

/** Every member that one of the other requests reads. */
const anything = {
  ...texts,
  ...analysis,
  ...question,
  deleteCode: createSecret(),
  isFavorite: true,
  tags: ["tag"],
  isPrivate: true,
  isLocked: true,
  vote: 1,
  isStarred: true,
  regex: "a",
  flags: "",
  delimiter: "/",
  substitution: "",
  workspaceData: content,
  libraryData: texts,
};

/**
 * Expects the address without its query and with the fragment filled in, so all rows for POST
 * /api/workspace end in the same case, whatever their query says.
 */
function createBody(method: string, path: string, fragment: string): unknown {
  if (method === "GET") return undefined;
  // With the fragment of a workspace that the owner has just saved, this asks to save over it,
  // which is where the callers differ.
  if (path === "/api/workspace") return { permalinkFragment: fragment, ...content };
  // The common body has no theme, so the settings need one of their own.
  if (path === "/api/user/settings") return { theme: "dark" };
  if (path !== "/api/workspace/claim") return anything;
  // A claim is a list of actions. Its code is made anew here and isn't the one the workspace was
  // saved with, and the table expects 403 for everybody who is signed in.
  return [{ action: "add", permalinkFragment: fragment, deleteCode: createSecret() }];
}

describeOnEachDatabase((server) => {
  // Saves something new as the given caller and returns its fragment. The kind doubles as the save
  // mode, so "public", "locked" and "private" go from the table's path straight into the body,
  // while "entry" takes the way through the library.
  async function create(kind: string, owner: Caller): Promise<string> {
    const isEntry = kind === "entry";
    const body = isEntry
      ? { workspaceData: content, libraryData: texts }
      : { permalinkFragment: null, saveMode: kind, ...content };
    const path = isEntry ? "/api/library" : "/api/workspace";
    return (await owner.read("POST", path, body)).permalinkFragment;
  }

  // Each caller gets a new workspace or entry and a new sign-in of the owner, because rows such as
  // DELETE /api/session, DELETE /api/user and DELETE /api/library/entry use up what the caller
  // before them had.
  test("each caller may do what the table says", async () => {
    for (const { method, path, expected } of requests) {
      const seen: string[] = [];
      // The order has to be that of the table's columns, since the joined texts are compared as a
      // whole.
      for (const name of ["nobody", "other", "owner", "moderator"]) {
        const owner = await server.signIn("owner");
        // These are functions so that only the caller whose turn it is signs in. The owner asks
        // with the same sign-in that saved the workspace.
        const caller = {
          nobody: () => server.nobody,
          other: () => server.signIn("other"),
          owner: () => owner,
          moderator: () => server.signInModerator("moderator"),
        }[name]!();
        // Takes the first of these words, also from the query. "/api/user/history/public/private"
        // thus works on a public workspace, and the "private" at its end stays as the name of the
        // setting to change.
        const kind = /\b(public|locked|private|entry)\b/.exec(path)?.[0];
        const fragment = kind ? await create(kind, owner) : "";
        // Only the first occurrence is replaced: with the fragment "abc",
        // "/api/user/history/public/private" becomes "/api/user/history/abc/private". In
        // "/api/workspace?public" the word is gone along with the query, and the fragment travels
        // in the body alone. Without a kind it looks for a question mark, which is no longer
        // there.
        const address = path.replace(/\?.*/, "").replace(kind ?? "?", fragment);
        const body = createBody(method, address, fragment);
        const { status } = await (await caller).ask(method, address, body);
        seen.push(`${name} ${status}`);
      }
      // Method and path stand on both sides so that a failure names its row.
      expect(`${method} ${path}: ${seen.join(", ")}`).toBe(`${method} ${path}: ${expected}`);
    }
  });

  // Fails as soon as a route is added to the backend without a row in the table.
  test("the table holds every route of the programming interface", () => {
    // Hono lists handlers added by "use" under the method "ALL"; they are steps on the way to a
    // route and need no row.
    const routes = server.backend.routes.filter(({ method }) => method !== "ALL");
    const forgotten = routes.filter(({ method, path }) => {
      if (!path.startsWith("/api/")) return false;
      // A parameter, with or without a pattern in braces, stands for one part of the path:
      // "/api/workspace/:fragment" becomes "^/api/workspace/[^/]+$", which the row
      // "/api/workspace/public" fits.
      const pattern = new RegExp(`^${path.replace(/:\w+(\{[^/]*\})?/g, "[^/]+")}$`);
      return !requests.some(
        (row) => row.method === method && pattern.test(row.path.split("?")[0]!),
      );
    });
    // Comparing lists rather than lengths makes a failure print the forgotten routes.
    expect(forgotten).toEqual([]);
  });

  // Each row holds method, address, body and a pattern for the reason, which mostly has to name
  // the member at fault. The cursor reads [1.5,2,1e300,"a"] once decoded. The lookahead in the
  // last row demands that the reason doesn't repeat the code that was sent.
  test.each([
    ["POST", "/api/workspace", { permalinkFragment: null, ...content, flavor: "sed" }, /^flavor: /],
    ["POST", "/api/workspace", { permalinkFragment: "../../", ...content }, /^permalinkFragment: /],
    ["PUT", "/api/user/settings", { theme: { dark: true } }, /^theme: /],
    ["POST", "/api/library", { ...anything, libraryData: { ...texts, title: "" } }, /title: /],
    ["POST", "/api/library", { ...anything, libraryData: { ...texts, title: "\0" } }, /title: NUL/],
    ["POST", "/api/library", { ...anything, workspaceData: { ...content, regex: "" } }, /nothing/],
    ["GET", "/api/library?cursor=%5B1.5%2C2%2C1e300%2C%22a%22%5D", undefined, /./],
    ["DELETE", "/api/workspace/", { deleteCode: "guess" }, /^deleteCode: (?!.*guess)/],
  ])("%s %s with a wrong input is answered with 400 and the reason", async (...request) => {
    const [method, path, body, reason] = request;
    const answer = await (await server.signIn("anna")).ask(method, path, body);
    expect(answer.status).toBe(400);
    expect((await answer.json()).error).toMatch(reason);
  });

  test("a body over the limit is answered with 413, and nothing is saved", async () => {
    const anna = await server.signIn("anna");
    const save = (length: number) =>
      anna.ask("POST", "/api/workspace", {
        permalinkFragment: null,
        ...content,
        substitution: "a".repeat(length),
      });
    // The substitution alone has as many bytes as LARGEST_BODY allows, 5,242,880, so the JSON
    // around it takes the body over the limit.
    expect((await save(5 * 2 ** 20)).status).toBe(413);
    // Has to come before the save that succeeds, which would fill the history.
    expect((await anna.read("GET", "/api/user/history/all/1")).data).toEqual([]);
    expect((await save(4 * 2 ** 20)).status).toBe(200);
  });

  test("the log of an unexpected failure names its route, and holds no secret", async () => {
    const log = vi.spyOn(console, "error").mockImplementation(() => {});
    const code = createSecret();
    // Without its table, a query on workspaces fails with an error that no route expects.
    await server.database.schema.alterTable("workspaces").renameTo("moved").execute();
    const answer = await server.nobody.ask("DELETE", "/api/workspace/", { deleteCode: code });
    // This request is here for the log: its address holds a fragment, and the last entry must show
    // the route's placeholder instead.
    await server.nobody.ask("GET", "/api/workspace/abc123/1");
    // Comes before the first expectation, so that a failing one doesn't leave the table moved for
    // other tests.
    await server.database.schema.alterTable("moved").renameTo("workspaces").execute();
    expect([answer.status, await answer.json()]).toEqual([500, { error: "Internal Server Error" }]);
    expect(log.mock.lastCall?.[1]).toContain("/api/workspace/:fragment");
    // The route has only "workspace" in it, so the longer word must come from the logged error
    // itself.
    expect(log.mock.calls.join()).toContain("workspaces");
    expect(log.mock.calls.join()).not.toContain(code);
    log.mockRestore();
  });
});

// An error of the connection has to give 503, where other unexpected errors give 500 or 507. The
// longer time limit leaves room for starting a database.
test("a database that cannot be reached is an outage, no fault", async () => {
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  const postgres = startPostgres();
  const server = new TestServer();
  await server.open(postgres.address);
  const getStatus = async () => (await server.nobody.ask("GET", "/api/library")).status;
  // Shows that the server worked before, and opens the connection that is cut next.
  expect(await getStatus()).toBe(200);
  postgres.stop();
  // The first finds its connection ended, the next gets none.
  expect([await getStatus(), await getStatus()]).toEqual([503, 503]);
  await server.database.destroy();
  log.mockRestore();
}, 60_000);
