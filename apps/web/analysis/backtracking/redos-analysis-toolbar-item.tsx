/*
 * Puts the analysis in the list of tools, according to whether the editor offers it: left out,
 * shown as a disabled button with the reason, or handed to the entry that is loaded later.
 */
import { t } from "@sievelab/translations";
import { ShieldAlert, TriangleAlert } from "lucide-react";
import { firstView } from "../../page/index.ts";
import { useEditorCapability } from "../../store/index.ts";
import { createLateComponent, loadAfter, NavButton } from "../../ui/index.ts";

/**
 * The entry is fetched after firstView. If that fails, a disabled button takes its place, so the
 * list still says what happened.
 */
const RedosAnalysisEntry = createLateComponent(
  loadAfter(firstView, async () => (await import("./redos-analysis-entry.tsx")).RedosAnalysisEntry),
  { failure: <FailedAnalysis /> },
);

function FailedAnalysis() {
  return (
    <NavButton icon={<TriangleAlert />} disabled>
      {t("ReDoS analysis failed")}
    </NavButton>
  );
}

/** The analysis in the list of tools, which says by itself what it found. */
export function RedosAnalysisToolbarItem() {
  const { status, message } = useEditorCapability("redos-analysis");
  if (status === "hidden") return null;
  if (status === "disabled") {
    return (
      <NavButton icon={<ShieldAlert />} disabled disabledTooltip={message}>
        {t("ReDoS Analysis")}
      </NavButton>
    );
  }
  return <RedosAnalysisEntry />;
}
