/*
 * Tests the assistant from both ends: its routes with a scripted model, and the client for a model
 * against a real HTTP server on this machine. The first group replaces the function that asks the
 * model, then looks at the messages it was given and at the reply, the usage and the status that a
 * person gets. The second group scripts the raw HTTP response instead, and checks how failures of
 * the service are translated, in short for everybody and with the reason for the owner. Both rely
 * on the scripted function being set before the question is asked.
 */
import { once } from "node:events";
import { createServer, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { HTTPException } from "hono/http-exception";
import { beforeEach, describe, expect, onTestFinished, test, vi } from "vitest";
import { describeOnEachDatabase } from "../test-support/test-server.ts";
import { type ChatMessage, readModelSettings } from "./chat-model.ts";

/**
 * A question that the route accepts as it stands. The tests spread it and replace what they are
 * about.
 */
const question = {
  prompt: "Why?",
  selections: [],
  conversation: null,
  latestCandidate: null,
  context: { regex: "a", flags: "", flavor: "pcre2", delimiter: "/", tests: [], testStrings: [] },
};

/**
 * Layers made here differ in nothing but their key, so the key alone tells which one was sent,
 * kept or replaced.
 */
const createLayer = (key: string) => ({
  ...{ key, name: null, disabled: false, type: "text", operation: "trim-lines", settings: {} },
});

// Each test signs in a person of its own. Usage is counted by user, so the answers in one test do
// not use up the allowance of another.
describeOnEachDatabase((server) => {
  test("gives proposals, and remembers the conversation of each person", async () => {
    const anna = await server.signIn("anna");
    const asked: (readonly ChatMessage[])[] = [];
    server.askModel = async (messages) => {
      asked.push(messages);
      return '```json\n{"message":"So.","regex":"b","tests":[]}\n```';
    };
    const first = await anna.read("POST", "/api/assistant/regex", question);
    // The answer is counted before usage is read, so the first reply already includes itself. One
    // answer makes 25 for the day, which fits the four that are allowed further down.
    expect(first).toMatchObject({
      ...{ message: "So.", regex: "b", tests: [], testStrings: [] },
      usage: { day: 25, month: 1, disabled: false },
    });
    const { conversation } = first;
    await anna.ask("POST", "/api/assistant/regex", { ...question, conversation });
    // Index 0 holds the instructions and the last message is the new question, so 1 and 2 are the
    // earlier turn. It is remembered as the bare prompt and the message, without the context and
    // without the JSON around the answer.
    expect(asked[1]?.slice(1, 3)).toEqual([
      { role: "user", content: "Why?" },
      { role: "assistant", content: "So." },
    ]);
    const berta = await server.signIn("berta");
    // A conversation belongs to the person who had it. Knowing its id is not enough for somebody
    // else, and the question is refused rather than answered without a history.
    const stolen = { ...question, conversation };
    expect((await berta.ask("POST", "/api/assistant/regex", stolen)).status).toBe(400);
  });

  test("refuses what nobody can read, and does not count it", async () => {
    const carla = await server.signIn("carla");
    // An empty text, a message that is no text, and a message that is cut off. Reading fails
    // before the answer is counted, which is why the day still stands at 0 after three questions.
    for (const text of ["", '{"message":{}}', '{"message":"a']) {
      server.askModel = async () => text;
      expect((await carla.ask("POST", "/api/assistant/regex", question)).status).toBe(502);
    }
    expect(await carla.read("GET", "/api/assistant/usage")).toMatchObject({ day: 0 });
  });

  test("tells the model how its last proposal did, however long that was", async () => {
    const frida = await server.signIn("frida");
    let asked = "";
    server.askModel = async (messages) => {
      // The question is the last message, behind the instructions and what was said before.
      asked = messages.at(-1)?.content ?? "";
      return "Hello";
    };
    const verification = { status: "complete", tests: { passed: 1, failed: 1 } };
    // The 5000 letters make the examples too long for the summary. The outcome of the tests goes
    // in first and the short regex still fits, so the examples alone are left out.
    const examples = { tests: [], testStrings: [{ value: "a".repeat(5000) }] };
    const latestCandidate = { regex: "b", examples, verification };
    await frida.ask("POST", "/api/assistant/regex", { ...question, latestCandidate });
    expect(JSON.parse(asked).latestCandidate).toEqual({ verification, regex: "b" });
  });

  test("changes only the layers of a pipeline that may change", async () => {
    const dora = await server.signIn("dora");
    // A layer without a key, as a model would write a new one.
    const { key: _, ...added } = createLayer("");
    let asked = "";
    server.askModel = async (messages) => {
      asked = messages.at(-1)?.content ?? "";
      // The answer holds the layer that may change, a new one, and one with the key "a", which
      // lies outside the scope and was not shown to the model.
      return JSON.stringify({ message: "a", layers: [createLayer("b"), added, createLayer("a")] });
    };
    const before = ["a", "b", "c"].map(createLayer);
    const { layers } = await dora.read("POST", "/api/assistant/pipeline", {
      ...question,
      latestCandidate: { layers: before },
      context: {
        layers: before,
        scope: { startKey: "b", endKey: "b" },
        defaultFlavor: "pcre2",
      },
      expectedOutput: null,
    });
    const { context, latestCandidate } = JSON.parse(asked);
    // Just the second layer is sent, in the context as well as in the last proposal, although the
    // request held all three in both places.
    expect([context.layers, latestCandidate.layers]).toEqual([[before[1]], [before[1]]]);
    const keys = layers.map(({ key }: { key: string }) => key);
    // The layer that claims the key "a" is treated as new and gets a key of its own. Otherwise "a"
    // would occur twice in the pipeline, which the count of five different keys rules out.
    expect(keys).toEqual(["a", "b", expect.any(String), expect.any(String), "c"]);
    expect(new Set(keys).size).toBe(5);
  });

  test("refuses who has used up the allowance, until it starts afresh", async () => {
    const emma = await server.signIn("emma");
    server.askModel = async () => '{"message":"Hello"}';
    const ask = () => emma.ask("POST", "/api/assistant/regex", question);
    // Four answers at 25 each reach 100, so the fifth question is the first to be refused.
    for (let answers = 0; answers < 4; answers += 1) expect((await ask()).status).toBe(200);
    const refusal = await ask();
    expect(refusal.status).toBe(429);
    const { resetDay } = await emma.read("GET", "/api/assistant/usage");
    // Both are compared as points in time, because a header and a JSON value may write the same
    // moment differently.
    expect(Date.parse(refusal.headers.get("retry-after") ?? "")).toBe(Date.parse(resetDay));
  });
});

describe("a model behind an address", () => {
  type Answer = (response: ServerResponse, body: string) => void;
  const requests: { authorization: string | undefined; body: string }[] = [];
  let answer: Answer;
  let askModel: (isForOwner?: boolean, question?: string) => Promise<string>;

  // Starts a fresh server for each test. It looks up `answer` when a request comes in, so a test
  // can set that after this has run. Port 0 lets the system pick a free one.
  beforeEach(async () => {
    const model = createServer(async (request, response) => {
      const body = Buffer.concat(await request.toArray()).toString();
      requests.push({ authorization: request.headers.authorization, body });
      answer(response, body);
    }).listen(0, "127.0.0.1");
    onTestFinished(() => void model.close());
    // The address with the port is not known until the server listens.
    await once(model, "listening");
    const { port } = model.address() as AddressInfo;
    const settings = {
      SIEVELAB_ASSISTANT_URL: `http://127.0.0.1:${port}/v1/chat/completions`,
      SIEVELAB_ASSISTANT_MODEL: "small",
      SIEVELAB_ASSISTANT_KEY: "secret",
    };
    // Two clients with the same settings, one of which tells reasons. They are made anew for each
    // test, so what a client has learned about its model, such as a form it refuses, does not
    // reach the next test.
    const [asks, asksAsOwner] = [readModelSettings(settings)!, readModelSettings(settings, true)!];
    const { signal } = new AbortController();
    // Refuses an empty text as a real reader would, so that a failure in reading can be told from
    // one in the transport.
    const read = (text: string) => {
      if (text === "") throw new HTTPException(502);
      return text;
    };
    const options = { schema: { type: "object" }, signal, read };
    askModel = (isForOwner, content = "Hi") =>
      (isForOwner ? asksAsOwner : asks)([{ role: "user", content }], options);
    // The list is shared by the whole group, and the tests look at its first entry or its length.
    requests.length = 0;
  });

  const hello = JSON.stringify({ choices: [{ message: { content: "Hello" } }] });

  // Anything that is no HTTPException, even a successful answer, is returned as it is. It then
  // differs from the expected pair and shows up in the report.
  const getFailure = async () => {
    const failure = await askModel().catch((error: unknown) => error);
    return failure instanceof HTTPException
      ? [failure.status, failure.res?.headers.get("retry-after") ?? null]
      : failure;
  };

  test("answers", async () => {
    answer = (response) => response.end(hello);
    expect(await askModel()).toBe("Hello");
    expect(requests[0]?.authorization).toBe("Bearer secret");
    expect(JSON.parse(requests[0]?.body ?? "")).toMatchObject({
      model: "small",
      messages: [{ role: "user", content: "Hi" }],
      response_format: { json_schema: { schema: { type: "object" } } },
    });
  });

  test("is asked without a form that it refuses, from then on at once", async () => {
    answer = (response, body) =>
      body.includes("response_format") ? response.writeHead(400).end() : response.end(hello);
    // The second question is to be answered at once, so one of the four requests is its own and
    // the other three went into finding the form that the first one needed.
    expect([await askModel(), await askModel()]).toEqual(["Hello", "Hello"]);
    expect(requests).toHaveLength(4);
  });

  test.each<[status: number, headers: Record<string, string>, body: string, expected: unknown[]]>([
    [429, { "retry-after": "7" }, "", [429, "7"]],
    // A wrong key is the matter of whoever runs the server.
    [401, {}, "", [503, null]],
    [400, {}, "", [503, null]],
    [200, {}, "<html>", [502, null]],
    // The key would go along to another address.
    [302, { location: "/elsewhere" }, "", [503, null]],
  ])("fails with status %i and %o", async (status, headers, body, expected) => {
    answer = (response) => response.writeHead(status, headers).end(body);
    expect(await getFailure()).toEqual(expected);
  });

  const complete = (content: string | null, finish_reason: string, more = {}) => ({
    choices: [{ finish_reason, message: { content, ...more } }],
  });

  // The status here is what the service sends; the owner gets 424 for all of them. The reason is a
  // part of the message, followed in some rows by the setting to look at. In the first row the key
  // itself is replaced by "…".
  test.each<[status: number, headers: Record<string, string>, body: unknown, reason: string]>([
    [401, {}, { error: { message: "Wrong key: secret" } }, "Wrong key: … (SIEVELAB_ASSISTANT_KEY)"],
    [404, {}, { error: 'no model "small"' }, 'no model "small" (SIEVELAB_ASSISTANT_MODEL'],
    [429, {}, { error: { message: "You exceeded your quota" } }, "You exceeded your quota"],
    [429, { "retry-after": "7" }, { error: "3 requests per minute" }, "3 requests per minute"],
    [502, {}, "", "502 Bad Gateway"],
    [200, {}, { error: { message: "Overloaded" } }, "Overloaded"],
    [200, {}, "<!doctype html>", "web page instead of an answer. (SIEVELAB_ASSISTANT_URL)"],
    [200, {}, complete("", "length"), "used up its tokens"],
    [200, {}, complete(null, "content_filter"), "A filter of the service"],
    [200, {}, complete("", "stop"), "empty or cannot be read"],
  ])("tells its owner the reason of a failure: %i %o %o", async (status, headers, body, reason) => {
    const text = typeof body === "string" ? body : JSON.stringify(body);
    answer = (response) => response.writeHead(status, headers).end(text);
    // Keeps the expected errors out of the test output and makes them available for the check
    // below.
    const log = vi.spyOn(console, "error").mockImplementation(() => {});
    onTestFinished(() => log.mockRestore());
    const failure = await askModel(true).catch((error: unknown) => error);
    expect(failure).toMatchObject({ status: 424, message: expect.stringContaining(reason) });
    const { res } = failure as HTTPException;
    // A missing header would be read as null, not undefined. Rows without retry-after thus demand
    // that the failure has no response of its own.
    expect(res?.headers.get("retry-after")).toBe(headers["retry-after"]);
    expect(log.mock.lastCall?.join(" ")).toContain(reason);
  });

  test("tells its owner that its answer broke off", async () => {
    answer = (response) => {
      // Promises 100 bytes, sends one and drops the connection, so the client sees a body that
      // ends too early.
      response.writeHead(200, { "content-length": 100 }).write("{", () => response.destroy());
    };
    await expect(askModel(true)).rejects.toThrow("Its answer broke off.");
  });

  test("refuses in its own words", async () => {
    answer = (response) =>
      response.end(JSON.stringify(complete(null, "stop", { refusal: "I can't." })));
    expect(await askModel()).toBe("I can't.");
  });

  test("leaves nothing of a question in the terminal", async () => {
    answer = (response) =>
      response.writeHead(400).end('{"error":"This is no list: password=HUNTER2 Hi"}');
    // The service repeats a part of the question in its error. The log may tell of the failure but
    // must not hold that part.
    const log = vi.spyOn(console, "error").mockImplementation(() => {});
    onTestFinished(() => log.mockRestore());
    await askModel(false, "My password=HUNTER2 is no list").catch(() => {});
    expect(log.mock.lastCall?.join(" ")).not.toContain("HUNTER2");
  });

  test("is stopped when its answer has no end", async () => {
    const closed = new Promise<void>((resolve) => {
      answer = (response) => {
        // 100,000 bytes exceed the buffer of the response, so drain follows when they are gone and
        // the next portion is written. The body goes on until the client hangs up.
        const write = () => void response.write(" ".repeat(100_000));
        response.on("drain", write).on("close", resolve);
        write();
      };
    });
    expect(await getFailure()).toEqual([502, null]);
    // Without this the test would pass even if the client gave up but left the connection open.
    await closed;
  });
});
