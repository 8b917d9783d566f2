/*
 * Maps the sections it is given to sortable buttons, and marks on them what is new and how far a
 * job has come. The rail keeps no state of its own: order and `visible` come in with the sections,
 * progress is read from the store, and a click goes to the panel layout as a toggle. The buttons
 * register with dnd-kit under their section keys, so they need a sortable context around them.
 */
import { useSortable } from "@dnd-kit/sortable";
import { t } from "@sievelab/translations";
import type { Ref } from "react";
import { useAppSelector } from "../../store/index.ts";
import { NewIndicator, ProgressRing } from "../../ui/index.ts";
import { usePanelLayout } from "../layout/panel-layout.ts";
import { RailButton } from "../rail-button.tsx";
import type { ShownSection } from "./section-contents.ts";
import styles from "./section-rail.module.css";
import { useNewSections } from "./use-new-sections.ts";

interface SectionRailProps {
  ref: Ref<HTMLDivElement>;
  sections: readonly ShownSection[];
  isReorderable: boolean;
}

/** A button for each section, open or not, at the edge of the page. */
export function SectionRail({ ref, sections, isReorderable }: SectionRailProps) {
  // Sections that the hook does not name come out as undefined, which counts as not new.
  const newSections = useNewSections();
  return (
    // biome-ignore lint/a11y/useSemanticElements: these are no fields of a form
    <div ref={ref} role="group" className={styles.rail} aria-label={t("Details sections")}>
      {sections.map((section) => (
        <SectionButton
          key={section.key}
          section={section}
          isNew={newSections[section.key] ?? false}
          isReorderable={isReorderable}
        />
      ))}
    </div>
  );
}

interface SectionButtonProps {
  section: ShownSection;
  isNew: boolean;
  isReorderable: boolean;
}

function SectionButton({ section, isNew, isReorderable }: SectionButtonProps) {
  const { right } = usePanelLayout();
  const { key, visible, icon: Icon, title, selectProgress } = section;
  // Null stands both for a section without jobs and for one whose job is at rest. A progress of 0
  // is kept, so a job that has just begun already gets its ring and the description "0%".
  const progress = useAppSelector((state) => selectProgress?.(state) ?? null);
  const { setNodeRef, listeners, isDragging } = useSortable({
    id: key,
    disabled: !isReorderable,
  });
  return (
    <div
      ref={setNodeRef}
      className={styles.place}
      data-dragging={isDragging || undefined}
      {...listeners}
    >
      <RailButton
        label={t(title)}
        tooltipDirection="left"
        aria-pressed={visible}
        aria-description={progress === null ? undefined : `${Math.round(progress)}%`}
        data-section={key}
        onClick={() => right.toggleSection(key)}
      >
        <Icon />
        {progress !== null && <ProgressRing progress={progress} className={styles.progress} />}
      </RailButton>
      <NewIndicator visible={isNew} className={styles.mark} />
    </div>
  );
}
