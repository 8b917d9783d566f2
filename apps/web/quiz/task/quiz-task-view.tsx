/*
 * Shows one quiz task under a strip of two tabs, along with a details panel. The task and its
 * stored entry together give the progress that picks the badge, and the badge supplies the first
 * tab's icon, status and tooltip as well as the answer panel's label. The strip and the answer
 * panel both switch tabs through the same local state. The answer stays mounted while hidden,
 * whereas the statistics mount only when chosen.
 */
import type { QuizTask } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { ChartColumn, LockKeyhole } from "lucide-react";
import { useState } from "react";
import { PatternSuggestionsProvider } from "../../editor/suggestions/index.ts";
import { DetailsPanel, EditorTabStrip, type TabStripItem } from "../../frame/index.ts";
import { useAppSelector, useDocumentTitle } from "../../store/index.ts";
import { quizPageDescription } from "../quiz-description.ts";
import { getQuizTaskBadge, getQuizTaskProgress } from "../quiz-progress.ts";
import { QuizStatisticsPanel } from "../statistics/quiz-statistics-panel.tsx";
import { QuizTaskPanel } from "./quiz-task-panel.tsx";
import styles from "./quiz-task-view.module.css";

/** A task with its two tabs: the answer, and how it compares. */
export function QuizTaskView({ task }: { task: QuizTask }) {
  const { taskNumber, index, title, hasSolved, isBestScore } = task;
  // Holds one of the keys in `tabs`; the comparisons in the markup and `onShowStatistics` spell
  // the same strings, so they have to change together.
  const [selectedTab, setSelectedTab] = useState("task");
  const entry = useAppSelector(({ quiz }) => quiz.currentTaskData[taskNumber]);
  const badge = getQuizTaskBadge(isBestScore, getQuizTaskProgress(task, entry));
  // The number shown is `index`, while `taskNumber` finds the stored entry: index 3 with the title
  // "Dates" gives "3. Dates".
  const name = `${index}. ${title}`;
  useDocumentTitle({ title: `${name} - Regex Quiz`, description: quizPageDescription });

  const tabs: TabStripItem[] = [
    {
      key: "task",
      name,
      customName: null,
      icon: badge.icon,
      status: badge.status,
      overflowTooltip: `${name} — ${t(badge.label)}`,
    },
    {
      key: "statistics",
      name: t("Statistics"),
      customName: null,
      icon: hasSolved ? ChartColumn : LockKeyhole,
      status: hasSolved ? "idle" : "blocked",
    },
  ];
  return (
    <>
      <main>
        <PatternSuggestionsProvider>
          <EditorTabStrip
            readOnly
            label={t("Quiz task")}
            items={tabs}
            selectedKey={selectedTab}
            onSelect={setSelectedTab}
            className={styles.view}
            panelClassName={styles.panel}
          >
            {/* Stays, so that its editors keep their cursors and what can be undone. */}
            <div className={styles.task} hidden={selectedTab !== "task"}>
              <QuizTaskPanel
                task={task}
                statusLabel={t(badge.label)}
                onShowStatistics={() => setSelectedTab("statistics")}
              />
            </div>
            {selectedTab === "statistics" && <QuizStatisticsPanel task={task} />}
          </EditorTabStrip>
        </PatternSuggestionsProvider>
      </main>
      <DetailsPanel />
    </>
  );
}
