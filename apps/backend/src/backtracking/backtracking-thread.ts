/*
 * Answers the thread pool's questions with analyzePattern in a separate thread.
 */
import { answerQuestions } from "../threads/answer-questions.ts";
import { analyzePattern } from "./analyze-pattern.ts";

answerQuestions(analyzePattern);
