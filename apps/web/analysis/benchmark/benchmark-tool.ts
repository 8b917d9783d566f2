/*
 * Registers the benchmark as a dialog tool: its icon, label, shortcut and dialog handle are there
 * from the start, while the popup follows on demand.
 */
import { Gauge } from "lucide-react";
import { benchmarkDialogHandle } from "../../connections/index.ts";
import { createDialogTool } from "../../frame/index.ts";
import { shortcuts } from "../../shortcuts/index.ts";

/** Measures how fast the pattern's engine runs it. */
export const benchmarkTool = createDialogTool({
  capability: "benchmark-regex",
  icon: Gauge,
  label: "Benchmark",
  keys: { shortcut: shortcuts.showBenchmarkRegex, description: "Open Benchmark Regex" },
  newFeature: "pro-benchmark-regex",
  handle: benchmarkDialogHandle,
  popupProps: { testId: null },
  // The import runs only when this is called, so loading the tool does not load the popup.
  loadPopup: async () => (await import("./benchmark-dialog-popup.tsx")).BenchmarkDialogPopup,
});
