import type { QuizTask } from "@sievelab/schemas";
import type { TextKey } from "@sievelab/translations";
import { Circle, CircleCheck, CircleDot, Trophy } from "lucide-react";
import type { RunStatus } from "../frame/index.ts";
import type { QuizTaskEntry } from "../store/index.ts";
import type { IconComponent } from "../ui/index.ts";

type Difficulty = QuizTask["difficulty"];

/** From the first section of the tasks to the last. */
export const QUIZ_DIFFICULTIES: readonly Difficulty[] = ["easy", "medium", "hard"];

export const difficultyLabels: Record<Difficulty, TextKey> = {
  easy: "Easy",
  medium: "Medium",
  hard: "Hard",
};

/** How far the user is with a task; null when nothing was done yet. */
type QuizTaskProgress = "completed" | "in-progress" | null;

/** Counts what was typed on this page as well as what was sent. */
export function getQuizTaskProgress(
  { hasSolved, latest }: QuizTask,
  entry: QuizTaskEntry | undefined,
): QuizTaskProgress {
  if (hasSolved) return "completed";
  const hasBegun = [entry, latest].some((answer) => answer?.regex || answer?.substitution);
  return hasBegun ? "in-progress" : null;
}

interface QuizTaskBadge {
  icon: IconComponent;
  label: TextKey;
  status: RunStatus;
}

/** The sign of a task in lists and tabs. */
export function getQuizTaskBadge(isBestScore: boolean, progress: QuizTaskProgress): QuizTaskBadge {
  if (isBestScore) return { icon: Trophy, label: "Lowest recorded score", status: "success" };
  if (progress === "completed") return { icon: CircleCheck, label: "Completed", status: "success" };
  if (progress === "in-progress") {
    return { icon: CircleDot, label: "In progress", status: "queued" };
  }
  return { icon: Circle, label: "Not started", status: "idle" };
}
