/*
 * Decides what stands beside the heading of the pattern input: nothing, the status of the
 * analysis, or a button that leads to the setting when the analysis is switched off. The status
 * component is loaded in a chunk of its own.
 */
import type { EditorView } from "@codemirror/view";
import { t } from "@sievelab/translations";
import { ShieldAlert } from "lucide-react";
import { SettingsDialogTrigger } from "../../connections/index.ts";
import { firstView } from "../../page/index.ts";
import { useAppSelector, useEditorCapability } from "../../store/index.ts";
import { createLateComponent, IconButton, loadAfter } from "../../ui/index.ts";
import { RedosStatusBadge } from "./redos-status-badge.tsx";

/**
 * Loading waits for firstView, so the analysis code does not compete with it. Badges stand in
 * while the chunk loads or when it fails.
 */
const RedosAnalysisStatus = createLateComponent(
  loadAfter(
    firstView,
    async () => (await import("./redos-analysis-status.tsx")).RedosAnalysisStatus,
  ),
  {
    loading: <RedosStatusBadge status="loading" />,
    failure: <RedosStatusBadge status="error" />,
  },
);

/** Tells beside the heading of a pattern's input whether a crafted text could keep its engine busy. */
export function RedosAnalysisIndicator({ view }: { view: EditorView | null }) {
  const { status } = useEditorCapability("redos-analysis", "contextual");
  const isOn = useAppSelector(({ settings }) => settings.analyzeRedos);
  if (status === "hidden") return null;
  // Rendered even when the analysis is not available, with isShown false, so the component stays
  // mounted across such changes.
  if (isOn) return <RedosAnalysisStatus view={view} isShown={status === "available"} />;
  return (
    status === "available" && (
      <SettingsDialogTrigger
        payload="analyzeRedos"
        render={
          <IconButton
            variant="ghost"
            padding="none"
            icon={ShieldAlert}
            tooltip={t("ReDoS analysis is disabled in settings")}
            aria-label={t("Edit ReDoS Settings")}
          />
        }
      />
    )
  );
}
