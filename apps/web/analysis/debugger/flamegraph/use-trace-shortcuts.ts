/*
 * Binds keys to the navigation targets of the trace. A fixed table says for each key which target
 * it takes and how the block is selected; the hook turns the table into shortcuts and passes the
 * chosen block to the caller. The targets are computed outside, so a key press does no search of
 * its own.
 */
import { type TextKey, t } from "@sievelab/translations";
import { type ShortcutGroup, shortcuts, useShortcuts } from "../../../shortcuts/index.ts";
import type { TraceNavigationTargets, TraceSelection } from "../trace/trace-navigation.ts";

interface TraceStep {
  /**
   * A name and not the shortcut itself, which is looked up when the keys are bound.
   */
  shortcut: keyof typeof shortcuts;
  group: ShortcutGroup;
  description: TextKey;
  /** How the block is selected that the keys lead to. */
  kind: TraceSelection["kind"];
  /**
   * Null when there is no block to go to from here.
   */
  getTarget: (targets: TraceNavigationTargets) => number | null;
}

/**
 * The plain arrows move through the graph and select with "inspect"; the trace and operation keys
 * select with "event".
 */
const steps: readonly TraceStep[] = [
  {
    shortcut: "leftArrow",
    group: "graph",
    description: "Select the previous block at the same depth",
    kind: "inspect",
    getTarget: ({ sameDepth }) => sameDepth.previous,
  },
  {
    shortcut: "rightArrow",
    group: "graph",
    description: "Select the next block at the same depth",
    kind: "inspect",
    getTarget: ({ sameDepth }) => sameDepth.next,
  },
  {
    shortcut: "upArrow",
    group: "graph",
    description: "Select parent",
    kind: "inspect",
    getTarget: ({ parent }) => parent,
  },
  {
    shortcut: "downArrow",
    group: "graph",
    description: "Select first child",
    kind: "inspect",
    getTarget: ({ child }) => child,
  },
  {
    shortcut: "previousTraceStep",
    group: "trace",
    description: "Previous trace event, including group results",
    kind: "event",
    getTarget: ({ event }) => event.previous,
  },
  {
    shortcut: "nextTraceStep",
    group: "trace",
    description: "Next trace event, including group results",
    kind: "event",
    getTarget: ({ event }) => event.next,
  },
  {
    shortcut: "shiftLeftArrow",
    group: "summaries",
    description: "Previous regex operation",
    kind: "event",
    getTarget: ({ operation }) => operation.previous,
  },
  {
    shortcut: "shiftRightArrow",
    group: "summaries",
    description: "Next regex operation",
    kind: "event",
    getTarget: ({ operation }) => operation.next,
  },
];

/** Binds the arrow keys; `onSelect` may only use what `targets` or a change of them brings along. */
export function useTraceShortcuts(
  targets: TraceNavigationTargets,
  onSelect: (block: number, kind: TraceSelection["kind"]) => void,
  { enabled }: { enabled: boolean },
): void {
  // The handlers close over targets, so the list is built again whenever these change; otherwise a
  // key would lead on from an old selection.
  useShortcuts(
    () =>
      steps.map(({ shortcut, group, description, kind, getTarget }) => ({
        shortcut: shortcuts[shortcut],
        group,
        description: t(description),
        // A key without a target does nothing. Block 0 still counts as one, hence the comparison
        // with null.
        handler() {
          const target = getTarget(targets);
          if (target !== null) onSelect(target, kind);
        },
      })),
    [targets, onSelect],
    { enabled },
  );
}
