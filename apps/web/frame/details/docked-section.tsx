import { useSortable } from "@dnd-kit/sortable";
import { t } from "@sievelab/translations";
import { GripHorizontal, Minus } from "lucide-react";
import type { KeyboardEvent } from "react";
import { flushSync } from "react-dom";
import type { DetailsSection } from "../../store/index.ts";
import { IconButton } from "../../ui/index.ts";
import { usePanelLayout } from "../layout/panel-layout.ts";
import styles from "./docked-section.module.css";
import { SectionBody } from "./section-body.tsx";
import type { ShownSection } from "./section-contents.ts";

interface DockedSectionProps {
  section: ShownSection;
  isReorderable: boolean;
  /** Runs before the section goes, which may have the focus. */
  onMinimize: (section: DetailsSection) => void;
  /** Puts the section before (-1) or after (1) its neighbour. */
  onMove: (section: DetailsSection, distance: -1 | 1) => void;
}

const moveKeys: Record<string, -1 | 1 | undefined> = { ArrowUp: -1, ArrowDown: 1 };

/** An open section, which its heading moves to another place, by pointer or with the arrow keys. */
export function DockedSection({
  section: { key, title, Body, HeaderAction },
  isReorderable,
  onMinimize,
  onMove,
}: DockedSectionProps) {
  const { right } = usePanelLayout();
  const name = t(title);
  // The rail's button has the plain key as its id: each section can be dragged by either.
  const { setNodeRef, setActivatorNodeRef, listeners, isDragging } = useSortable({
    id: `header:${key}`,
    data: { itemKey: key },
    disabled: !isReorderable,
  });

  function minimize(): void {
    onMinimize(key);
    right.closeSection(key);
  }

  function moveByKey(event: KeyboardEvent<HTMLElement>): void {
    const distance = moveKeys[event.key];
    if (!distance) return;
    event.preventDefault();
    const grip = event.currentTarget;
    flushSync(() => onMove(key, distance));
    // An element that moves within the page loses the focus.
    grip.focus();
  }

  return (
    <section
      ref={setNodeRef}
      className={styles.section}
      aria-label={name}
      data-dragging={isDragging || undefined}
    >
      <header className={styles.header}>
        <h2 className={styles.heading} aria-label={name}>
          <button
            type="button"
            ref={setActivatorNodeRef}
            className={styles.grip}
            aria-label={t("Reorder {1}", name)}
            disabled={!isReorderable}
            {...listeners}
            onKeyDown={moveByKey}
          >
            <span className={styles.title}>{name}</span>
            {isReorderable && <GripHorizontal />}
          </button>
        </h2>
        {HeaderAction && <HeaderAction />}
        <IconButton
          variant="ghost"
          icon={Minus}
          tooltip={t("Minimize {1}", name)}
          onClick={minimize}
        />
      </header>
      <SectionBody>
        <Body />
      </SectionBody>
    </section>
  );
}
