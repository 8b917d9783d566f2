import type { QuizTaskDefinition } from "../quiz-task.ts";
import { easyTasks } from "./easy.ts";
import { hardTasks } from "./hard.ts";
import { mediumTasks } from "./medium.ts";

/** All tasks in their order. A task's number is its place, counted from 1, so new ones come at the end. */
export const quizTasks: readonly QuizTaskDefinition[] = [
  ...easyTasks,
  ...mediumTasks,
  ...hardTasks,
];
