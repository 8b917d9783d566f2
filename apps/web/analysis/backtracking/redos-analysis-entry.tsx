/*
 * Draws the button for the ReDoS analysis in the list of tools. With the setting off, it leads to
 * the settings. With it on, the button's icon and label follow the result, a running request or a
 * failure, and once there is a result the button becomes the trigger of the findings popover. A
 * click also marks the feature as seen, which concerns the "new" badge.
 */
import type { RedosAnalysisResult } from "@sievelab/schemas";
import { type TextKey, t } from "@sievelab/translations";
import { CircleAlert, ShieldAlert } from "lucide-react";
import type { ReactElement } from "react";
import { settingsDialogHandle } from "../../connections/index.ts";
import { useNewFeatureIndicator } from "../../page/index.ts";
import {
  getRegexRequiredMessage,
  useActiveRegexDetails,
  useAppSelector,
} from "../../store/index.ts";
import { NavButton, NewIndicator, TranslatedText } from "../../ui/index.ts";
import { RedosFindingsPopover } from "./redos-findings-popover.tsx";
import { RedosLevelIcon } from "./redos-level-icon.tsx";
import { getRedosLevel } from "./redos-summary.ts";
import { useRedosAnalysis } from "./use-redos-analysis.ts";

interface ToolbarStatus {
  icon: ReactElement;
  label: TextKey;
}

const notAnalyzed: ToolbarStatus = { icon: <ShieldAlert />, label: "Not Analyzed" };

/**
 * A skipped analysis counts as "Safe" only when the reason is an engine that does not backtrack;
 * any other skip reads as not analyzed, like a missing result. Among the levels, "none" is "Safe"
 * and "unknown" is "Uncertain", while all the rest, even a low one, are "Unsafe".
 */
function getRedosToolbarStatus(result: RedosAnalysisResult | undefined): ToolbarStatus {
  if (!result) return notAnalyzed;
  if (result.status === "skipped") {
    return result.reason === "non-backtracking-engine"
      ? { icon: <RedosLevelIcon level="none" />, label: "Safe" }
      : notAnalyzed;
  }
  const level = getRedosLevel(result);
  const icon = <RedosLevelIcon level={level} isIncomplete={level === "unknown"} />;
  if (level === "none") return { icon, label: "Safe" };
  return { icon, label: level === "unknown" ? "Uncertain" : "Unsafe" };
}

/** Says how safe the pattern is, and opens the findings. */
export function RedosAnalysisEntry() {
  const isOn = useAppSelector(({ settings }) => settings.analyzeRedos);
  const details = useActiveRegexDetails();
  const { result, isLoading, isError } = useRedosAnalysis();
  const { isVisible: isNew, markSeen } = useNewFeatureIndicator({ id: "pro-redos-analyzer" });
  const newMark = <NewIndicator visible={isNew} variant="badge" />;
  // This return comes after all the hooks, which React needs to run in the same order on each
  // render.
  if (!isOn) {
    return (
      <NavButton
        icon={<ShieldAlert />}
        endAdornment={newMark}
        onClick={() => {
          markSeen();
          settingsDialogHandle.openWithPayload("analyzeRedos");
        }}
      >
        {t("Edit ReDoS Settings")}
      </NavButton>
    );
  }

  // These come from the result and the pattern, and a running or failed request overrides them
  // below. While loading, the icon is left as it was.
  let { icon, label } = getRedosToolbarStatus(result);
  // Shown just while the button is disabled, that is, without a result.
  let reason = getRegexRequiredMessage(details);
  if (isLoading) {
    label = "Analyzing";
    reason = "ReDoS analysis is running";
  } else if (isError) {
    icon = <CircleAlert />;
    label = "Error";
    reason = "ReDoS analysis failed";
  }
  const button = (
    <NavButton
      icon={icon}
      loading={isLoading}
      disabled={!result}
      disabledTooltip={t(reason ?? "ReDoS analysis is running")}
      endAdornment={newMark}
      onClick={markSeen}
    >
      <TranslatedText text="ReDoS: {1}" ph1={<strong>{t(label)}</strong>} />
    </NavButton>
  );
  // The popover needs both the result and the text it belongs to, from which it cuts the affected
  // tokens.
  if (!result || !details) return button;
  return (
    <RedosFindingsPopover
      pattern={details.regex}
      result={result}
      trigger={button}
      tooltip={
        result.findings.length > 0 ? t("The matches it finds are right all the same.") : undefined
      }
      align="end"
      side="right"
    />
  );
}
