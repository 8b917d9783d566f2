import { once } from "node:events";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { HTTPException } from "hono/http-exception";
import { expect, onTestFinished, test } from "vitest";
import { describeOnEachDatabase } from "../test-support/test-server.ts";
import { type ChatMessage, readModelSettings } from "./chat-model.ts";

const question = {
  prompt: "Why?",
  selections: [],
  conversation: null,
  latestCandidate: null,
  context: { regex: "a", flags: "", flavor: "pcre2", delimiter: "/", tests: [], testStrings: [] },
};

const createLayer = (key: string) => ({
  ...{ key, name: null, disabled: false, type: "text", operation: "trim-lines", settings: {} },
});

describeOnEachDatabase((server) => {
  test("gives proposals, and remembers the conversation of each person", async () => {
    const anna = await server.signIn("anna");
    const asked: (readonly ChatMessage[])[] = [];
    server.askModel = async (messages) => {
      asked.push(messages);
      return '```json\n{"message":"So.","regex":"b","tests":[]}\n```';
    };
    const first = await anna.read("POST", "/api/assistant/regex", question);
    expect(first).toMatchObject({
      ...{ message: "So.", regex: "b", tests: [], testStrings: [] },
      usage: { day: 25, month: 1, disabled: false },
    });
    const { conversation } = first;
    await anna.ask("POST", "/api/assistant/regex", { ...question, conversation });
    expect(asked[1]?.slice(1, 3)).toEqual([
      { role: "user", content: "Why?" },
      { role: "assistant", content: "So." },
    ]);
    const berta = await server.signIn("berta");
    const stolen = { ...question, conversation };
    expect((await berta.ask("POST", "/api/assistant/regex", stolen)).status).toBe(400);
  });

  test("lets nothing through that has not the form asked for", async () => {
    const carla = await server.signIn("carla");
    for (const text of ["Hello", '{"message":1}', '{"message":"a","flags":"g\\" onload="}']) {
      server.askModel = async () => text;
      expect((await carla.ask("POST", "/api/assistant/regex", question)).status).toBe(502);
    }
    // What nobody can read does not count.
    expect(await carla.read("GET", "/api/assistant/usage")).toMatchObject({ day: 0 });
  });

  test("changes only the layers of a pipeline that may change", async () => {
    const dora = await server.signIn("dora");
    const { key: _, ...added } = createLayer("");
    server.askModel = async () =>
      JSON.stringify({ message: "a", layers: [createLayer("b"), added, createLayer("a")] });
    const { layers } = await dora.read("POST", "/api/assistant/pipeline", {
      ...question,
      context: {
        layers: ["a", "b", "c"].map(createLayer),
        scope: { startKey: "b", endKey: "b" },
        defaultFlavor: "pcre2",
      },
      expectedOutput: null,
    });
    const keys = layers.map(({ key }: { key: string }) => key);
    expect(keys).toEqual(["a", "b", expect.any(String), expect.any(String), "c"]);
    expect(new Set(keys).size).toBe(5);
  });

  test("refuses who has used up the allowance, until it starts afresh", async () => {
    const emma = await server.signIn("emma");
    server.askModel = async () => '{"message":"Hello"}';
    const ask = () => emma.ask("POST", "/api/assistant/regex", question);
    for (let answers = 0; answers < 4; answers += 1) expect((await ask()).status).toBe(200);
    const refusal = await ask();
    expect(refusal.status).toBe(429);
    const { resetDay } = await emma.read("GET", "/api/assistant/usage");
    expect(Date.parse(refusal.headers.get("retry-after") ?? "")).toBe(Date.parse(resetDay));
  });
});

test("speaks with a model over HTTP, and tells its failures apart", async () => {
  let answer = { status: 200, headers: {}, body: "" };
  const requests: { authorization?: string; body: string }[] = [];
  const model = createServer(async (request, response) => {
    const body = Buffer.concat(await request.toArray()).toString();
    requests.push({ authorization: request.headers.authorization, body });
    response.writeHead(answer.status, answer.headers).end(answer.body);
  }).listen(0, "127.0.0.1");
  onTestFinished(() => void model.close());
  await once(model, "listening");
  const { port } = model.address() as AddressInfo;
  const askModel = readModelSettings({
    SIEVELAB_ASSISTANT_URL: `http://127.0.0.1:${port}/v1/chat/completions`,
    SIEVELAB_ASSISTANT_MODEL: "small",
    SIEVELAB_ASSISTANT_KEY: "secret",
  })!;

  const body = JSON.stringify({ choices: [{ message: { content: "Hello" } }] });
  answer = { status: 200, headers: {}, body };
  expect(await askModel([{ role: "user", content: "Hi" }])).toBe("Hello");
  expect(requests[0]?.authorization).toBe("Bearer secret");
  expect(JSON.parse(requests[0]?.body ?? "")).toMatchObject({
    model: "small",
    messages: [{ role: "user", content: "Hi" }],
  });

  const fail = async (status: number, headers = {}, text = "") => {
    answer = { status, headers, body: text };
    const failure = await askModel([]).catch((error: unknown) => error);
    return failure instanceof HTTPException
      ? [failure.status, failure.res?.headers.get("retry-after") ?? null]
      : failure;
  };
  expect(await fail(429, { "retry-after": "7" })).toEqual([429, "7"]);
  // A wrong key is the matter of whoever runs the server.
  expect(await fail(401)).toEqual([503, null]);
  expect(await fail(200, {}, "<html>")).toEqual([502, null]);
  // The key would go along to another address.
  expect(await fail(302, { location: "/elsewhere" })).toEqual([503, null]);
});
