export { loadQuizTasks, selectQuizTaskSolution } from "./quiz-answers.ts";
export type { QuizTaskEntry } from "./quiz-slice.ts";
