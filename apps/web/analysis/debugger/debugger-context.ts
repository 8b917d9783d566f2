import { createContext, useContext } from "react";
import type { DebuggerRequest, RecordedTrace } from "./record-trace.ts";
import type { TraceBlock } from "./trace/trace-block.ts";
import type { TraceSelection } from "./trace/trace-navigation.ts";

/** What the panels of the debugger share once a trace is there. */
interface DebuggerContent extends RecordedTrace {
  request: DebuggerRequest;
  selection: TraceSelection | null;
  selectedBlock: TraceBlock | null;
  onSelect: (selection: TraceSelection | null) => void;
  /** Absent when the trace is complete, or as long as it may be. */
  onRecordMore?: () => void;
}

export const DebuggerContext = createContext<DebuggerContent | null>(null);

export function useDebugger(): DebuggerContent {
  const content = useContext(DebuggerContext);
  if (!content) throw new Error("Debugger components require DebuggerContext");
  return content;
}
