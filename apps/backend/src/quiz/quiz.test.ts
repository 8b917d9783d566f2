/*
 * Tests the judge by itself on made-up texts, and then the quiz through the server with signed-in
 * people. The first part calls `judgeAnswer` directly, so it sees exact verdicts and limits. The
 * second part follows what is stored for a person: the best and the latest answer, the statistics,
 * and what becomes of a record when its task no longer accepts it.
 */
import { openEngine } from "@sievelab/engines/pcre2";
import type { QuizSolution, QuizVerdict } from "@sievelab/schemas";
import { describe, expect, test } from "vitest";
import { createBackend } from "../backend.ts";
import { Caller, describeOnEachDatabase } from "../test-support/test-server.ts";
import { completeAnswer } from "./answers.fixture.ts";
import { judgeAnswer } from "./judge-answer.ts";
import type { QuizTaskDefinition } from "./quiz-task.ts";
import { quizTasks } from "./tasks/index.ts";

const engine = await openEngine();

describe("the judge", () => {
  // Borrows the first real task and replaces its tests by one that expects no match, so a pattern
  // that matches `input` fails.
  const task = (input: string, more: Partial<QuizTaskDefinition> = {}): QuizTaskDefinition => ({
    ...quizTasks[0]!,
    tests: [{ kind: "matches", input, expected: [], message: "" }],
    ...more,
  });

  // The nested `+` can divide 60 letters in a vast number of ways before the `b` rules them all
  // out, which uses up the match limit. `/x` finds nothing in the empty text and so passes the
  // test; its delimiter is what makes it invalid.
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
    expect(judgeAnswer(engine, task(input), completeAnswer(answer))).toEqual(verdict);
  });

  test("shortens what would be too much to show", () => {
    // One match of 600 letters where none is expected: both the input and the match are cut to
    // 500.
    const verdict = judgeAnswer(engine, task("a".repeat(600)), completeAnswer({ regex: "a+" }));
    expect(verdict).toMatchObject({
      failure: { truncated: true, input: "a".repeat(500), actual: ["a".repeat(500)] },
    });
  });
});

describeOnEachDatabase((server) => {
  test("the shortest answer that passed counts, and is compared with everybody's", async () => {
    const [anna, ben] = [await server.signIn("anna"), await server.signIn("ben")];
    const answer = (caller: typeof anna, regex: string) =>
      caller.read("POST", "/api/quiz/verify/1", completeAnswer({ regex }));
    const readTask = async (caller: typeof anna) =>
      (await caller.read("GET", "/api/quiz/tasks"))[0];

    expect(await answer(anna, "[0-9]")).toMatchObject({ status: "passed" });
    // Nobody else has solved it yet, but there are shorter answers.
    expect(await readTask(anna)).toMatchObject({ hasSolved: true, isBestScore: false });
    // An invalid answer becomes the latest one, but leaves the best one alone.
    expect(await answer(anna, "[0-8")).toMatchObject({ status: "invalid" });
    expect(await answer(ben, "\\d")).toMatchObject({ status: "passed" });
    // Passes too, but is longer than `\d`, so Ben's best answer stays.
    expect(await answer(ben, "\\d+")).toMatchObject({ status: "passed" });
    expect(await readTask(anna)).toMatchObject({
      hasSolved: true,
      isBestScore: false,
      best: { regex: "[0-9]" },
      latest: { regex: "[0-8" },
    });
    expect(await readTask(ben)).toMatchObject({ isBestScore: true, best: { regex: "\\d" } });
    // Each person counts once, with the best answer. The scores fit the pattern with its two
    // delimiters: `\d` makes 2 + 2 = 4, `[0-9]` makes 5 + 2 = 7.
    expect(await ben.read("GET", "/api/quiz/statistics/1")).toEqual([
      { score: 4, totalUsers: 1, totalUsersPercent: 50 },
      { score: 7, totalUsers: 1, totalUsersPercent: 50 },
    ]);
    expect((await ben.ask("GET", "/api/quiz/statistics/99")).status).toBe(404);
  });

  test("an answer that its task has come to refuse is no record any more", async () => {
    const [carl, dora] = [await server.signIn("carl"), await server.signIn("dora")];
    for (const [caller, regex] of [
      [carl, "^....$"],
      [dora, String.raw`^\d{4}$`],
    ] as const) {
      await caller.read("POST", "/api/quiz/verify/4", completeAnswer({ regex }));
    }
    // Must equal the stored text exactly, because the update finds Carl's row by it. If it found
    // none, he would have no best answer and the check below would fail.
    const best = JSON.stringify(completeAnswer({ regex: "^....$" }));
    await server.database
      .updateTable("quizAnswers")
      .set({ best, bestScore: 8 })
      .where("task", "=", 4)
      .where("latest", "=", best)
      .execute();
    // A new backend on the same database has just the stored rows to go by. Carl's cookie stays
    // valid there, and his old answer is still shown, but no longer counts as solved.
    const restarted = createBackend(server.database, "sievelab", () => {});
    const readTask = async ({ cookie }: typeof carl) =>
      (await new Caller(restarted, cookie).read("GET", "/api/quiz/tasks"))[3];
    expect(await readTask(carl)).toMatchObject({ hasSolved: false, best: { regex: "^....$" } });
    expect(await readTask(dora)).toMatchObject({ hasSolved: true, isBestScore: true });
  });

  test("an answer that the window does not allow sets no record", async () => {
    const anna = await server.signIn("anna");
    // The pattern is right each time, so the status 400 is due to the delimiter or the flags.
    const choices = [{ delimiter: "" }, { delimiter: "a" }, { flags: "ii" }, { flags: "Z" }];
    for (const choice of choices) {
      const answer = completeAnswer({ regex: "\\d", ...choice });
      expect((await anna.ask("POST", "/api/quiz/verify/1", answer)).status).toBe(400);
    }
    // The same pattern passes with other flags and another delimiter.
    const allowed = completeAnswer({ regex: "\\d", flags: "nu", delimiter: "~" });
    expect(await anna.read("POST", "/api/quiz/verify/1", allowed)).toMatchObject({
      status: "passed",
    });
  });

  test("twenty people who check their answers at once all get the right verdict", async () => {
    const people = await Promise.all(
      Array.from({ length: 20 }, (_, index) => server.signIn(`person${index}`)),
    );
    // Sends all twenty requests before waiting for an answer. The set below folds equal statuses
    // into one, so a single different verdict would show as a second member.
    const verdicts = await Promise.all(
      people.map((person) =>
        person.read("POST", "/api/quiz/verify/1", completeAnswer({ regex: "\\d" })),
      ),
    );
    expect(new Set(verdicts.map(({ status }) => status))).toEqual(new Set(["passed"]));
  });
});
