import type { openEngine } from "@sievelab/engines/pcre2";
import type { QuizFailure, QuizSolution } from "@sievelab/schemas";
import { getQuizScore } from "@sievelab/shared";
import { completeAnswer } from "../answers.fixture.ts";
import { judgeAnswer } from "../judge-answer.ts";
import type { QuizTaskDefinition, QuizTest } from "../quiz-task.ts";

type Engine = Awaited<ReturnType<typeof openEngine>>;

/** What may stand in a pattern in place of any part of it. */
const PIECES = ["", ..."*+?.-^af0", ".+", "\\w", "\\S", "\\d", "[^", "[0-f", "A-f"];

/** What may stand in a text in place of any character, or between two. */
const CHARACTERS = ["", ...'aGZ05.:,-#?^ \n"()'];

/** Every text with one part replaced, which has `longest` characters at the most. */
function replaceParts(text: string, pieces: readonly string[], longest: number): Set<string> {
  const changed = new Set<string>();
  for (let start = 0; start <= text.length; start++) {
    for (let end = start; end <= Math.min(start + longest, text.length); end++) {
      for (const piece of pieces) changed.add(text.slice(0, start) + piece + text.slice(end));
    }
  }
  changed.delete(text);
  return changed;
}

/** The test that an answer itself would write for a text; null where no test could tell what it does. */
function describeResult(
  judge: (test: QuizTest) => QuizFailure | null,
  { kind }: QuizTest,
  input: string,
): QuizTest | null {
  const create = (expected: unknown) => ({ kind, input, expected, message: "" }) as QuizTest;
  if (kind === "presence" || kind === "validation") {
    return [true, false].map(create).find((test) => !judge(test)) ?? null;
  }
  const failure = judge(create(kind === "count" ? -1 : kind === "replacement" ? "\0" : ["\0"]));
  if (!failure || !("actual" in failure)) return null;
  return create(kind === "replacement-options" ? [failure.actual] : failure.actual);
}

/**
 * Finds patterns that differ from a task's model answer in one part, pass, are no longer, and yet do
 * something else with a text that is much like those of the task.
 */
export function findLuckyAnswers(engine: Engine, task: QuizTaskDefinition) {
  const model = completeAnswer(task.modelAnswer);
  const judge = (tests: readonly QuizTest[], answer: QuizSolution) =>
    judgeAnswer(engine, { ...task, tests }, answer);
  const texts = new Map(
    task.tests
      .filter(({ input }) => input.length < 100)
      .flatMap((test) => [...replaceParts(test.input, CHARACTERS, 1)].map((text) => [text, test])),
  );
  const results = [...texts].flatMap(([text, test]) => {
    const read = (wanted: QuizTest) => {
      const verdict = judge([wanted], model);
      return verdict.status === "failed" ? verdict.failure : null;
    };
    return describeResult(read, test, text) ?? [];
  });
  const flags = new Set([model.flags, ...replaceParts(model.flags, [""], 1)]);
  const answers = [...replaceParts(model.regex, PIECES, model.regex.length)].flatMap((regex) =>
    [...flags].map((flags) => ({ ...model, regex, flags })),
  );
  return answers.flatMap((answer) => {
    if (getQuizScore(answer) > getQuizScore(model)) return [];
    if (judge(task.tests, answer).status !== "passed") return [];
    const isRight = judge(results, answer).status === "passed";
    return isRight ? [] : `/${answer.regex}/${answer.flags}`;
  });
}
