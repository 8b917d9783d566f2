import { t } from "@sievelab/translations";
import { ShieldAlert, TriangleAlert } from "lucide-react";
import { Suspense } from "react";
import { firstView } from "../../page/index.ts";
import { useEditorCapability } from "../../store/index.ts";
import { ErrorBoundary, NavButton, useLazyComponent } from "../../ui/index.ts";

async function loadEntry() {
  await firstView;
  return (await import("./redos-analysis-entry.tsx")).RedosAnalysisEntry;
}

/** The analysis in the list of tools, which says by itself what it found. */
export function RedosAnalysisToolbarItem() {
  const { status, message } = useEditorCapability("redos-analysis");
  const { LazyComponent } = useLazyComponent(loadEntry);
  if (status === "hidden") return null;
  if (status === "disabled") {
    return (
      <NavButton icon={<ShieldAlert />} disabled disabledTooltip={message}>
        {t("ReDoS Analysis")}
      </NavButton>
    );
  }
  const failure = (
    <NavButton icon={<TriangleAlert />} disabled>
      {t("ReDoS analysis failed")}
    </NavButton>
  );
  return (
    <ErrorBoundary fallback={() => failure}>
      <Suspense fallback={null}>
        <LazyComponent />
      </Suspense>
    </ErrorBoundary>
  );
}
