/*
 * Shows the debugger in a fullscreen dialog, from the recording to the finished trace. The hook
 * supplies the request and the state of its recording, and the body picks a message or the panels
 * by that state. The panels don't pass data to each other: they read the trace, the view and the
 * common selection from one context, and change the selection through it.
 */
import { t } from "@sievelab/translations";
import { useMemo, useState } from "react";
import { EmptyState, FullscreenDialogLayout, Spinner } from "../../ui/index.ts";
import styles from "./debugger.module.css";
import { DebuggerContext } from "./debugger-context.ts";
import { ExecutionFlamegraph } from "./flamegraph/execution-flamegraph.tsx";
import { TraceInspector } from "./inspector/trace-inspector.tsx";
import { PatternHotspots } from "./pattern-hotspots.tsx";
import type { DebuggerRequest, RecordedTrace } from "./record-trace.ts";
import { getTraceBlock } from "./trace/trace-block.ts";
import type { TraceSelection } from "./trace/trace-navigation.ts";
import { useRegexDebugger } from "./use-regex-debugger.ts";

interface RegexDebuggerDialogPopupProps {
  /** The position of the unit test to run; null for the workspace's own test string. */
  testId: number | null;
}

/** Records how the engine runs the pattern as soon as it opens, and shows it. */
export function RegexDebuggerDialogPopup({ testId }: RegexDebuggerDialogPopupProps) {
  return (
    <FullscreenDialogLayout title={t("Regex Debugger")}>
      <DebuggerBody testId={testId} />
    </FullscreenDialogLayout>
  );
}

function DebuggerBody({ testId }: RegexDebuggerDialogPopupProps) {
  const { request, state, onRecordMore } = useRegexDebugger(testId);
  // Without a request there is nothing to record, so the dialog has only its title.
  if (!request) return null;
  switch (state.status) {
    case "loading":
      return (
        <div className={styles.message} role="status">
          <Spinner size="small" aria-hidden /> {t("Recording the execution trace…")}
        </div>
      );
    case "error":
      return (
        <EmptyState isError className={styles.message}>
          {t("The debugger could not record this pattern: {1}", state.error)}
        </EmptyState>
      );
    case "empty":
      return (
        <EmptyState className={styles.message}>
          {t("No execution events were recorded for this pattern.")}
        </EmptyState>
      );
    // `TracePanels` is mounted only in this state. Whenever another state comes in between, it is
    // created anew and the selection is lost.
    case "ready":
      return <TracePanels request={request} onRecordMore={onRecordMore} recorded={state} />;
  }
}

interface TracePanelsProps {
  request: DebuggerRequest;
  recorded: RecordedTrace;
  onRecordMore: (() => void) | undefined;
}

function TracePanels({ request, recorded: { trace, view }, onRecordMore }: TracePanelsProps) {
  const [selection, onSelect] = useState<TraceSelection | null>(null);
  // The selection holds only an index into the view. The block is looked up again when either
  // changes, so it can't stem from an older view.
  const selectedBlock = useMemo(
    () => selection && getTraceBlock(view, selection.index),
    [view, selection],
  );
  // This object is new on each render, so every panel that reads the context renders again along
  // with this component.
  const content = { request, trace, view, selection, selectedBlock, onSelect, onRecordMore };
  return (
    <DebuggerContext value={content}>
      <div className={styles.panels}>
        <div className={styles.main}>
          <PatternHotspots />
          <ExecutionFlamegraph />
        </div>
        <TraceInspector />
      </div>
    </DebuggerContext>
  );
}
