import { openEngine } from "@sievelab/engines/pcre2";
import type { QuizSolution, QuizVerdict } from "@sievelab/schemas";
import { describe, expect, test } from "vitest";
import { describeOnEachDatabase } from "../test-support/test-server.ts";
import { judgeAnswer } from "./judge-answer.ts";
import type { QuizTaskDefinition } from "./quiz-task.ts";
import { quizTasks } from "./tasks/index.ts";

const { raw } = String;

const engine = await openEngine();

const complete = (answer: Partial<QuizSolution>): QuizSolution => ({
  ...{ regex: "", flags: "", delimiter: "/", substitution: "" },
  ...answer,
});

test.each(quizTasks)("the model answer to “$title” passes", (task) => {
  expect(judgeAnswer(engine, task, complete(task.modelAnswer))).toEqual({
    status: "passed",
    successMessage: task.successMessage,
  });
});

/** What nearly every learner tries first, and the text that catches it. */
test.each<[title: string, answer: Partial<QuizSolution>, failure: object]>([
  ["A first digit", { regex: "[1-9]" }, { kind: "presence", input: "0", actual: 0 }],
  ["How often does it ring?", { regex: "ding", flags: "i" }, { kind: "count", actual: 1 }],
  ["The cat alone", { regex: "cat", flags: "g" }, { kind: "matches", actual: ["cat", "cat"] }],
  ["The cat alone", { regex: "(?<= )cat\\b", flags: "g" }, { input: "cat", actual: [] }],
  ["Just a year", { regex: "\\d{4}" }, { kind: "validation", input: "19845", actual: ["1984"] }],
  ["Mind the gaps", { regex: raw`\s+`, flags: "g", substitution: " " }, { actual: "a b c d" }],
  [
    "Grey or gray",
    { regex: "grey|gray", flags: "g" },
    { kind: "restriction", subject: "expression", input: "grey|gray" },
  ],
  ["What time is it?", { regex: raw`(\d):(\d\d)` }, { kind: "captures", actual: ["7", "05"] }],
  ["In other words", { regex: '".*?"', flags: "g" }, { kind: "matches", actual: [] }],
  ["Twice is too much", { regex: raw`(\w+) \1` }, { kind: "presence", input: "this is fine" }],
  [
    "The last four",
    { regex: raw`\d{12}`, substitution: "*" },
    { kind: "replacement-options", actual: "*1234" },
  ],
  [
    "Three wishes for a password",
    { regex: "^.{8,}$", flags: "i" },
    { kind: "restriction", subject: "flags", input: "i" },
  ],
  ["In perfect balance", { regex: raw`^(\(\(*\)*\))+$` }, { kind: "validation", input: "(()" }],
])("“%s” catches %j", (title, answer, failure) => {
  const task = quizTasks.find((each) => each.title === title)!;
  expect(judgeAnswer(engine, task, complete(answer))).toMatchObject({ status: "failed", failure });
});

describe("the judge", () => {
  const task = (input: string, more: Partial<QuizTaskDefinition> = {}): QuizTaskDefinition => ({
    ...quizTasks[0]!,
    tests: [{ kind: "matches", input, expected: [], message: "" }],
    ...more,
  });

  test.each<[answer: Partial<QuizSolution>, input: string, verdict: QuizVerdict]>([
    [{ regex: "(a" }, "", { status: "invalid", message: "missing closing parenthesis", offset: 2 }],
    [{ regex: "(a+)+$" }, `${"a".repeat(60)}b`, { status: "limited", limit: "time" }],
    [{ regex: "", flags: "g" }, "a".repeat(20_000), { status: "limited", limit: "output" }],
    [
      { regex: "(?R)" },
      "",
      { status: "invalid", message: "nested recursion at the same subject position" },
    ],
    [{ regex: "/x" }, "", { status: "invalid", message: "The pattern cannot stand between /" }],
  ])("answers %j over a text with %#", (answer, input, verdict) => {
    expect(judgeAnswer(engine, task(input), complete(answer))).toEqual(verdict);
  });

  test("shortens what would be too much to show", () => {
    const verdict = judgeAnswer(engine, task("a".repeat(600)), complete({ regex: "a+" }));
    expect(verdict).toMatchObject({
      failure: { truncated: true, input: "a".repeat(500), actual: ["a".repeat(500)] },
    });
  });
});

describeOnEachDatabase((server) => {
  test("the shortest answer that passed counts, and is compared with everybody's", async () => {
    const [anna, ben] = [await server.signIn("anna"), await server.signIn("ben")];
    const answer = (caller: typeof anna, regex: string) =>
      caller.read("POST", "/api/quiz/verify/1", complete({ regex }));
    const readTask = async (caller: typeof anna) =>
      (await caller.read("GET", "/api/quiz/tasks"))[0];

    expect(await answer(anna, "[0-9]")).toMatchObject({ status: "passed" });
    expect(await answer(anna, "[0-8")).toMatchObject({ status: "invalid" });
    expect(await answer(ben, "\\d")).toMatchObject({ status: "passed" });
    expect(await answer(ben, "\\d+")).toMatchObject({ status: "passed" });
    expect(await readTask(anna)).toMatchObject({
      hasSolved: true,
      isBestScore: false,
      best: { regex: "[0-9]" },
      latest: { regex: "[0-8" },
    });
    expect(await readTask(ben)).toMatchObject({ isBestScore: true, best: { regex: "\\d" } });
    expect(await ben.read("GET", "/api/quiz/statistics/1")).toEqual([
      { score: 4, totalUsers: 1, totalUsersPercent: 50 },
      { score: 7, totalUsers: 1, totalUsersPercent: 50 },
    ]);
    expect((await ben.ask("GET", "/api/quiz/statistics/99")).status).toBe(404);
  });

  test("an answer that the window does not allow sets no record", async () => {
    const anna = await server.signIn("anna");
    const choices = [{ delimiter: "" }, { delimiter: "a" }, { flags: "ii" }, { flags: "Z" }];
    for (const choice of choices) {
      const answer = complete({ regex: "\\d", ...choice });
      expect((await anna.ask("POST", "/api/quiz/verify/1", answer)).status).toBe(400);
    }
    const allowed = complete({ regex: "\\d", flags: "nu", delimiter: "~" });
    expect(await anna.read("POST", "/api/quiz/verify/1", allowed)).toMatchObject({
      status: "passed",
    });
  });

  test("twenty people who check their answers at once all get the right verdict", async () => {
    const people = await Promise.all(
      Array.from({ length: 20 }, (_, index) => server.signIn(`person${index}`)),
    );
    const verdicts = await Promise.all(
      people.map((person) => person.read("POST", "/api/quiz/verify/1", complete({ regex: "\\d" }))),
    );
    expect(new Set(verdicts.map(({ status }) => status))).toEqual(new Set(["passed"]));
  });
});
