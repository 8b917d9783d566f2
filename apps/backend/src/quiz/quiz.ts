/*
 * Serves the quiz over three routes: the task list with the user's own answers, the check of a
 * submitted answer, and the spread of scores for one task. A submitted answer goes through the
 * schema, then the judge, and then into quizAnswers, which holds one row per user and task with
 * the latest answer, the best one and its score. The list and the statistics read that same table.
 * Before the first list goes out, stored best answers are judged again, so that a score which no
 * longer holds is cleared before records are computed from the table.
 */
import { getDelimiters, validateFlags } from "@sievelab/regex-parser";
import type { QuizScoreEntry, QuizSolution, QuizTask } from "@sievelab/schemas";
import { getQuizScore } from "@sievelab/shared";
import { HTTPException } from "hono/http-exception";
import * as v from "valibot";
import { inTransaction } from "../database/open-database.ts";
import type { Database } from "../database/tables.ts";
import { type Backend, getAsker, readBody, requireUser } from "../requests.ts";
import { judge } from "./judge.ts";
import { quizTasks } from "./tasks/index.ts";

/**
 * Matches 1 to 9999 without a leading zero, so a path with 0, 07 or abc never reaches the handler.
 * A number that fits but has no task, such as 19 when there are 18, is turned down later by
 * readTaskNumber.
 */
const TASK = ":task{[1-9]\\d{0,3}}";

/** What the window lets one choose: anything else could make an answer shorter than others can. */
const solutionSchema = v.object({
  regex: v.pipe(v.string(), v.maxLength(5000)),
  flags: v.pipe(
    v.string(),
    v.check((flags) => validateFlags("pcre2", flags, "sanitize").join("") === flags),
  ),
  delimiter: v.picklist(getDelimiters("pcre2")),
  substitution: v.pipe(v.string(), v.maxLength(5000)),
});

/**
 * Stands in where nothing is stored, so that best and latest have the same four keys in the reply
 * whether or not there is an answer.
 */
const noSolution = { regex: null, flags: null, delimiter: null, substitution: null };

/**
 * Null, undefined and an empty text all give null, while malformed JSON throws. The shape is not
 * checked here: the columns must be written as the verify route does it, with JSON.stringify on a
 * body that has gone through solutionSchema.
 */
const readSolution = (text: string | null | undefined): QuizSolution | null =>
  text ? JSON.parse(text) : null;

/** Tasks for whoever is signed in, judged by the real engine. Shorter answers are better ones. */
export function addQuiz(backend: Backend, database: Database): void {
  // Shared by all requests to the task list, so that the review runs once and not once per
  // request. It holds the promise rather than a flag, because requests that arrive during the
  // review have to wait for its end too.
  let review: Promise<void> | null = null;

  backend.get("/api/quiz/tasks", async (context) => {
    const user = requireUser(context);
    // The first request starts the review and later ones get the same promise. On failure the
    // variable goes back to null before the error is passed on: those who were waiting see the
    // error, and the next request tries again. Without the reset, one failure would be repeated to
    // every later request.
    review ??= reviewBestAnswers(database).catch((error) => {
      review = null;
      throw error;
    });
    // This must come before the queries below, or the records could still contain scores that the
    // review is about to clear.
    await review;
    const answers = await database
      .selectFrom("quizAnswers")
      .selectAll()
      .where("userId", "=", user.id)
      .execute();
    // The lowest score per task over all users. MIN skips null, so users who have not passed do
    // not count, and a task that nobody has solved gives null, which becomes infinity further
    // down.
    const records = await database
      .selectFrom("quizAnswers")
      .select(({ fn }) => ["task", fn.min("bestScore").as("score")])
      .groupBy("task")
      .execute();
    return context.json(
      quizTasks.map(({ modelAnswer, ...task }, index): QuizTask => {
        // The fields are picked by name, so the model answer, the tests and the restriction stay
        // out of this reply. A new field of a task definition has to be added here before the
        // window can get it.
        const { title, description, difficulty, taskType } = task;
        // The place in the list counted from 1, the same number that is stored in the task column
        // and used in the paths.
        const taskNumber = index + 1;
        const answer = answers.find(({ task }) => task === taskNumber);
        const record = records.find(({ task }) => task === taskNumber);
        // Null both for a user without a row and for one whose row has no score, either because no
        // answer has passed yet or because the review has cleared it.
        const score = answer?.bestScore ?? null;
        // Who solves a task alone has the shortest answer only when none is known that is shorter.
        const lowest = Math.min(
          record?.score ?? Number.POSITIVE_INFINITY,
          getQuizScore(modelAnswer),
        );
        // With a record of 9 and a model answer that scores 7, lowest is 7: a user with 9 has
        // solved the task without the best score, and one with 7 has it. Ties count, so several
        // users can hold the best score at once. After a review a task can be unsolved and still
        // show its old best answer, since only the score was cleared.
        return {
          ...{ taskNumber, index: taskNumber, title, description, difficulty, taskType },
          hasSolved: score !== null,
          isBestScore: score !== null && score <= lowest,
          best: readSolution(answer?.best) ?? noSolution,
          latest: readSolution(answer?.latest) ?? noSolution,
        };
      }),
    );
  });

  backend.post(`/api/quiz/verify/${TASK}`, async (context) => {
    const user = requireUser(context);
    const taskNumber = readTaskNumber(context.req.param("task"));
    const answer = await readBody(solutionSchema, context);
    // Judged before the transaction opens, so that the database is not held up while the engine
    // works.
    const verdict = await judge(taskNumber, answer, getAsker(context));
    const hasPassed = verdict.status === "passed";
    // Both writes belong together: the first makes sure that there is a row, and the second relies
    // on it, because an update alone would change nothing for a user who is new to the task.
    await inTransaction(database, async (queries) => {
      const key = { userId: user.id, task: taskNumber };
      const latest = JSON.stringify(answer);
      // A first attempt inserts a row without a best answer. Later ones run into the existing pair
      // of user and task and change only latest, so a failed attempt never wipes out an earlier
      // success.
      await queries
        .insertInto("quizAnswers")
        .values({ ...key, latest, best: null, bestScore: null })
        .onConflict((conflict) => conflict.columns(["userId", "task"]).doUpdateSet({ latest }))
        .execute();
      // An answer that did not pass has been kept as the latest one by now, and goes no further.
      if (!hasPassed) return;
      // The condition is checked within the update itself, not by reading the score first. With a
      // stored score of 12, a new 11 replaces it and another 12 does not, so the earlier of two
      // equal answers stays. The test for null is needed because a comparison with null is never
      // true in SQL: without it a first success would not be stored.
      const score = getQuizScore(answer);
      // Only a shorter answer takes the place of the best one.
      await queries
        .updateTable("quizAnswers")
        .set({ best: latest, bestScore: score })
        .where("userId", "=", user.id)
        .where("task", "=", taskNumber)
        .where((is) => is.or([is("bestScore", "is", null), is("bestScore", ">", score)]))
        .execute();
    });
    return context.json(verdict);
  });

  backend.get(`/api/quiz/statistics/${TASK}`, async (context) => {
    requireUser(context);
    const taskNumber = readTaskNumber(context.req.param("task"));
    // One row per distinct score, lowest first, with the number of users who hold it. Users
    // without a score are left out, so the percentages refer to those who have solved the task.
    const rows = await database
      .selectFrom("quizAnswers")
      .select(({ fn }) => ["bestScore", fn.countAll<number | string>().as("users")])
      .where("task", "=", taskNumber)
      .where("bestScore", "is not", null)
      .groupBy("bestScore")
      .orderBy("bestScore")
      .execute();
    // The count may arrive as a string, and adding it unconverted would join texts: 0 + "3" is
    // "03".
    const total = rows.reduce((sum, { users }) => sum + Number(users), 0);
    // Scores of 7, 7, 7 and 9 make two rows with 3 and 1 users, a total of 4, and so 75 and 25
    // percent. If nobody has solved the task the total is 0, but there are no rows to divide and
    // the reply is an empty list. The fallback to 0 only satisfies the type, since the query has
    // excluded null.
    return context.json(
      rows.map(
        ({ bestScore, users }): QuizScoreEntry => ({
          score: bestScore ?? 0,
          totalUsers: Number(users),
          totalUsersPercent: (100 * Number(users)) / total,
        }),
      ),
    );
  });
}

/**
 * Takes their scores from answers that passed once and would not pass today: a task that has learned to
 * refuse a mistake must not keep it as the record that others have to beat.
 */
async function reviewBestAnswers(database: Database): Promise<void> {
  // Distinct pairs, so an answer that many users share is judged once. Rows whose number lies
  // beyond the end of the task list are skipped, as there is no task to judge them by.
  const answers = await database
    .selectFrom("quizAnswers")
    .select(["task", "best"])
    .distinct()
    .where("bestScore", "is not", null)
    .where("task", "<=", quizTasks.length)
    .execute();
  // One answer after the other, each awaited, so the review puts only one at a time before the
  // judge. The request that started it waits for them all.
  for (const { task, best } of answers) {
    const answer = readSolution(best);
    const verdict = answer && (await judge(task, answer, { name: "review" }));
    // Only a clear verdict against the answer costs it its score. With any other status, or
    // without a stored answer to judge, the row stays as it is.
    if (verdict?.status !== "failed" && verdict?.status !== "invalid") continue;
    // Reaches every user with this same answer at once. Comparing the text also protects newer
    // work: if a user's best answer has changed since it was read, the row no longer matches and
    // keeps its new score. The text in best remains, but with the score gone the next answer that
    // passes takes its place, however long it is.
    await database
      .updateTable("quizAnswers")
      .set({ bestScore: null })
      .where("task", "=", task)
      .where("best", "=", best)
      .execute();
  }
}

/**
 * The route pattern has ensured a whole number from 1 up. With 18 tasks, 18 reads index 17 and is
 * returned, while 19 reads index 18, finds undefined and ends in a 404.
 */
function readTaskNumber(text: string): number {
  const taskNumber = Number(text);
  if (!quizTasks[taskNumber - 1]) throw new HTTPException(404);
  return taskNumber;
}
