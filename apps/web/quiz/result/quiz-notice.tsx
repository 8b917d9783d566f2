import { CircleCheck, CircleX } from "lucide-react";
import type { ReactNode, Ref } from "react";
import styles from "./quiz-notice.module.css";

interface QuizNoticeProps {
  title: string;
  hasPassed?: boolean;
  ref?: Ref<HTMLDivElement>;
  children: ReactNode;
}

/** The outcome of a check: its title, and what there is to say about it. */
export function QuizNotice({ title, hasPassed = false, ref, children }: QuizNoticeProps) {
  const Icon = hasPassed ? CircleCheck : CircleX;
  return (
    <div ref={ref} className={styles.notice} data-passed={hasPassed || undefined}>
      <h3>
        <Icon />
        {title}
      </h3>
      {children}
    </div>
  );
}
