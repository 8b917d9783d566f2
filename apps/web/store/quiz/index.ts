export {
  forgetQuizAnswers,
  keepQuizAnswer,
  keepQuizAnswers,
  restoreQuizAnswers,
} from "./kept-answers.ts";
export { loadQuizTasks, selectQuizTaskSolution } from "./quiz-answers.ts";
export type { QuizTaskEntry } from "./quiz-slice.ts";
