/*
 * Shows the notice for a passed check with its message, the way to the next task and a button for
 * the statistics, while confetti runs for the first 3.1 seconds after mounting.
 */
import { t } from "@sievelab/translations";
import { ChartColumn } from "lucide-react";
import { useEffect, useRef, useState } from "react";
import { Button, Confetti, LazyMarkdownContainer } from "../../ui/index.ts";
import { NextTaskLink } from "../task/next-task-link.tsx";
import { QuizNotice } from "./quiz-notice.tsx";
import styles from "./quiz-passed-view.module.css";

/** In milliseconds. */
const CONFETTI_DURATION = 3100;

interface QuizPassedViewProps {
  /** Markdown. */
  message: string;
  taskNumber: number;
  onShowStatistics: () => void;
}

/** Celebrates an answer that passed, and leads on. */
export function QuizPassedView({ message, taskNumber, onShowStatistics }: QuizPassedViewProps) {
  const notice = useRef<HTMLDivElement>(null);
  const [hasConfetti, setHasConfetti] = useState(true);
  // The empty dependency list ties this to mounting, so a new message alone neither scrolls nor
  // celebrates again. With "nearest" the page stays still when the notice is already in view.
  useEffect(() => {
    notice.current?.scrollIntoView({ block: "nearest" });
    const timer = setTimeout(() => setHasConfetti(false), CONFETTI_DURATION);
    // Stops the timer when the user leaves before the confetti ends.
    return () => clearTimeout(timer);
  }, []);
  return (
    <>
      {hasConfetti && <Confetti />}
      <QuizNotice ref={notice} hasPassed title={t("All tests passed!")}>
        <LazyMarkdownContainer>{message}</LazyMarkdownContainer>
        <div className={styles.next}>
          <NextTaskLink taskNumber={taskNumber} />
          <Button icon={ChartColumn} text={t("Compare stats")} onClick={onShowStatistics} />
        </div>
      </QuizNotice>
    </>
  );
}
