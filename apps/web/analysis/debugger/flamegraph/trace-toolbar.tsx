/*
 * Renders the toolbar that moves the selection through the trace and zooms the window. It holds no
 * state: the targets are computed outside, each button hands its target to a callback, and new
 * props bring the next targets. The same stepper serves for navigation and zoom, since both come
 * down to a pair of numbers of which either may be null.
 */
import { Toolbar } from "@base-ui/react/toolbar";
import { t } from "@sievelab/translations";
import { ChevronLeft, ChevronRight, ZoomIn, ZoomOut } from "lucide-react";
import { type Shortcut, ShortcutHint, shortcuts } from "../../../shortcuts/index.ts";
import { type IconComponent, ToolbarIconButton } from "../../../ui/index.ts";
import type { NavigationTarget, TraceNavigationTargets } from "../trace/trace-navigation.ts";
import styles from "./flamegraph.module.css";

interface TraceToolbarProps {
  /**
   * Where each button leads from the current selection; a null disables it.
   */
  targets: TraceNavigationTargets;
  canZoomIn: boolean;
  canZoomOut: boolean;
  /**
   * Gets the targets of events and operations, while matches and failures go to onAttempt.
   */
  onStep: (block: number) => void;
  onAttempt: (block: number) => void;
  /** Told by how much the window gets wider. */
  onZoom: (factor: number) => void;
}

/** Steps through the trace by events, operations and attempts. */
export function TraceToolbar({
  targets,
  canZoomIn,
  canZoomOut,
  onStep,
  onAttempt,
  onZoom,
}: TraceToolbarProps) {
  // The zoom passes factors where the others pass blocks: 2 doubles the events in the window, 0.5
  // halves them, and null at a limit disables the button.
  return (
    <Toolbar.Root className={styles.steppers} aria-label={t("Trace navigation")}>
      <TraceStepper
        label={t("Event")}
        tooltips={[t("Previous trace event"), t("Next trace event")]}
        keys={[shortcuts.previousTraceStep, shortcuts.nextTraceStep]}
        target={targets.event}
        onStep={onStep}
      />
      <TraceStepper
        label={t("Operation")}
        tooltips={[t("Previous regex operation"), t("Next regex operation")]}
        keys={[shortcuts.shiftLeftArrow, shortcuts.shiftRightArrow]}
        target={targets.operation}
        onStep={onStep}
      />
      <TraceStepper
        label={t("Match")}
        tooltips={[t("Previous match"), t("Next match")]}
        color="green"
        target={targets.match}
        onStep={onAttempt}
      />
      <TraceStepper
        label={t("Failure")}
        tooltips={[t("Previous failure"), t("Next failure")]}
        color="red"
        target={targets.failure}
        onStep={onAttempt}
      />
      <TraceStepper
        label={t("Zoom")}
        tooltips={[t("Zoom out"), t("Zoom in")]}
        icons={[ZoomOut, ZoomIn]}
        target={{ previous: canZoomOut ? 2 : null, next: canZoomIn ? 0.5 : null }}
        onStep={onZoom}
      />
    </Toolbar.Root>
  );
}

interface TraceStepperProps {
  label: string;
  /** Each pair: first for the way back, then for the way on. */
  tooltips: [string, string];
  icons?: [IconComponent, IconComponent];
  /**
   * Without keys, the row of hints beneath the buttons is left out.
   */
  keys?: [Shortcut, Shortcut];
  target: NavigationTarget;
  color?: "green" | "red";
  /**
   * Receives whatever number the target holds: a block, or a factor for the zoom.
   */
  onStep: (target: number) => void;
}

function TraceStepper({
  label,
  tooltips,
  icons = [ChevronLeft, ChevronRight],
  keys,
  target,
  color,
  onStep,
}: TraceStepperProps) {
  // The order previous, next has to match the pairs of tooltips, icons and keys, which are read by
  // the same index. The test is against null because 0 is a valid target.
  const [back, on] = [target.previous, target.next].map((step, index) => (
    <ToolbarIconButton
      key={tooltips[index]}
      variant="ghost"
      icon={icons[index]}
      tooltip={tooltips[index]}
      shortcut={keys?.[index]}
      disabled={step === null}
      onClick={() => step !== null && onStep(step)}
    />
  ));
  return (
    <Toolbar.Group className={styles.stepper} data-color={color} aria-label={label}>
      <div className={styles.step}>
        {back}
        {label}
        {on}
      </div>
      {keys && (
        <div className={styles.keys}>
          <ShortcutHint shortcut={keys[0]} />
          <ShortcutHint shortcut={keys[1]} />
        </div>
      )}
    </Toolbar.Group>
  );
}
