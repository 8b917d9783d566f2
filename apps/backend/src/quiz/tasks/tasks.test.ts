import { openEngine } from "@sievelab/engines/pcre2";
import type { QuizSolution } from "@sievelab/schemas";
import { describe, expect, test } from "vitest";
import { answers, completeAnswer, readAnswer } from "../answers.fixture.ts";
import { judgeAnswer } from "../judge-answer.ts";
import type { QuizTaskDefinition } from "../quiz-task.ts";
import { quizTasks } from "./index.ts";
import { findLuckyAnswers } from "./lucky-answers.fixture.ts";

const { raw } = String;

const engine = await openEngine();

const judge = (task: QuizTaskDefinition, answer: QuizSolution) => judgeAnswer(engine, task, answer);

const findTask = (title: string) => quizTasks.find((task) => task.title === title)!;

describe.each(quizTasks)("“$title”", (task) => {
  const { right, wrong, fair = [] } = answers[task.title]!;
  const model = completeAnswer(task.modelAnswer);

  test.each([model, ...right.map(readAnswer)])("accepts %j", (answer) => {
    expect(judge(task, answer)).toEqual({ status: "passed", successMessage: task.successMessage });
  });

  test.each(wrong)("refuses %s", (literal) => {
    expect(judge(task, readAnswer(literal)).status).toBe("failed");
  });

  // Shorter answers rank higher: one that passes by luck would be the record.
  test("needs every part of its model answer", () => {
    const { regex } = model;
    const shorter = [...regex].flatMap((_, start) =>
      [...regex.slice(start)].map(
        (_, length) => regex.slice(0, start) + regex.slice(start + length + 1),
      ),
    );
    const passed = shorter.filter(
      (part) => judge(task, { ...model, regex: part }).status === "passed",
    );
    expect(passed).toEqual([]);
  });

  test("accepts no slip that is as short", () => {
    expect(findLuckyAnswers(engine, task)).toEqual(fair);
  });
});

test.each<[title: string, answer: string, flag: string]>([
  ["The cat alone", raw`/\bcat\b/`, "g"],
  ["How often does it ring?", "/ding/g", "i"],
  ["First things first", "s/^(.+), (.+)$/$2 $1/g", "m"],
  ["In other words", '/".*?"/g', "s"],
])("“%s” says to %s that only the flag %s is missing", (title, answer, flag) => {
  expect(judge(findTask(title), readAnswer(answer))).toMatchObject({
    status: "failed",
    failure: { message: expect.stringContaining(`is the flag \`${flag}\``) },
  });
});

/** What nearly every learner tries first, and the text that catches it. */
test.each<[title: string, answer: Partial<QuizSolution>, failure: object]>([
  ["A first digit", { regex: "[1-9]" }, { kind: "presence", input: "0", actual: 0 }],
  ["How often does it ring?", { regex: "ding", flags: "i" }, { kind: "count", actual: 1 }],
  [
    "The cat alone",
    { regex: "cat", flags: "g" },
    { kind: "matches", actual: ["cat", "cat", "cat"] },
  ],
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
  ["In perfect balance", { regex: raw`^(\(\(*\)*\))+$` }, { kind: "validation", input: "((()" }],
])("“%s” catches %j", (title, answer, failure) => {
  expect(judge(findTask(title), completeAnswer(answer))).toMatchObject({
    status: "failed",
    failure,
  });
});
