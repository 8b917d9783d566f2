/*
 * Renders the dialog sections for the analysis of a regex, the limits of its execution and the
 * runs that start by themselves. Plain settings go through the binders of the dialog. Durations
 * are stored in milliseconds but edited in seconds, so their number fields go through
 * `bindSeconds`, which converts both ways.
 */
import { t } from "@sievelab/translations";
import { useDurationFormatter } from "../../../page/index.ts";
import { Callout, NumberField } from "../../../ui/index.ts";
import { SettingField } from "../fields/setting-field.tsx";
import { SettingSelectField } from "../fields/setting-select-field.tsx";
import { SettingSwitchField } from "../fields/setting-switch-field.tsx";
import { SettingsSection } from "../fields/settings-section.tsx";
import { bindChoice, bindSwitch } from "../settings-access.ts";
import type { SettingsSectionProps } from "./settings-section-props.ts";

/** Below this many milliseconds a time limit ends matches that only take their time. */
const SAFE_EXECUTION_TIME = 1000;

/** Shows a number of milliseconds in seconds, and reports whole milliseconds. */
function bindSeconds(milliseconds: number, onChange: (milliseconds: number) => void) {
  // A stored 1500 shows as 1.5. The `as const` keeps `unit` typed as the literal "second" instead
  // of any string.
  return {
    unit: "second",
    value: milliseconds / 1000,
    // Rounding keeps fractions of a millisecond out of the store, whether typed or left by
    // floating point: 1.2346 seconds becomes 1235.
    onValueCommitted: (seconds: number) => onChange(Math.round(seconds * 1000)),
  } as const;
}

export function AnalysisSettings({ id, title, ...access }: SettingsSectionProps) {
  return (
    <SettingsSection id={id} title={title}>
      <SettingSwitchField
        label={t("Analyze regex for ReDoS")}
        helpText={t("Runs static analysis in the editor and highlights risky tokens.")}
        {...bindSwitch(access, "analyzeRedos")}
      />
      <SettingSelectField
        label={t("Minimum severity")}
        options={[
          { value: "low", label: t("Low") },
          { value: "medium", label: t("Medium") },
          { value: "high", label: t("High") },
        ]}
        {...bindChoice(access, "redosAnalysisMinimumSeverity")}
      />
    </SettingsSection>
  );
}

/**
 * The bounds of the number field are in seconds, so 0.05 to 100 allows 50 to 100,000 stored
 * milliseconds. The warning takes the place of help text and appears strictly below the limit: 999
 * shows it, 1000 does not.
 */
export function ExecutionSettings({ id, title, ...access }: SettingsSectionProps) {
  const { settings, updateSetting } = access;
  // Still in milliseconds, as the comparison with `SAFE_EXECUTION_TIME` requires; the conversion
  // happens later, in `bindSeconds`.
  const { maxExecutionTime } = settings;
  // Called on every rendering although just the warning uses it, because a React hook must not be
  // called conditionally.
  const formatDuration = useDurationFormatter();
  return (
    <SettingsSection id={id} title={title}>
      <SettingSwitchField
        label={t("Calculate matching steps")}
        helpText={t(
          "Disable this to improve performance for very large expressions. Available for PCRE (PHP).",
        )}
        {...bindSwitch(access, "calculateRegexSteps")}
      />
      <SettingSwitchField
        label={t("Include non-participating groups in results")}
        {...bindSwitch(access, "nonParticipatingGroups")}
      />
      <SettingField
        name="maxExecutionTime"
        label={t("Maximum execution time")}
        searchTerms={[t("Timeout")]}
        helpText={
          maxExecutionTime < SAFE_EXECUTION_TIME && (
            <Callout tone="warning">
              {t(
                "Execution limits below {1} can interrupt valid matches.",
                formatDuration(SAFE_EXECUTION_TIME),
              )}
            </Callout>
          )
        }
      >
        <NumberField
          min={0.05}
          max={100}
          step={0.05}
          decrementLabel={t("Decrease maximum execution time")}
          incrementLabel={t("Increase maximum execution time")}
          {...bindSeconds(maxExecutionTime, (time) => updateSetting("maxExecutionTime", time))}
        />
      </SettingField>
    </SettingsSection>
  );
}

/**
 * The benchmark bounds are in seconds too: 2.5 to 240 stores 2500 to 240,000 milliseconds, and one
 * step of 0.5 adds or takes 500.
 */
export function AutomationSettings({ id, title, ...access }: SettingsSectionProps) {
  const { settings, updateSetting } = access;
  return (
    <SettingsSection id={id} title={title}>
      <SettingSwitchField
        label={t("Automatically run unit tests")}
        {...bindSwitch(access, "autoRunUnitTests")}
      />
      <SettingSwitchField
        label={t("Run pipeline automatically")}
        {...bindSwitch(access, "autoRunTextPipeline")}
      />
      <SettingField name="benchmarkDuration" label={t("Benchmark duration")}>
        <NumberField
          min={2.5}
          max={240}
          step={0.5}
          decrementLabel={t("Decrease benchmark duration")}
          incrementLabel={t("Increase benchmark duration")}
          {...bindSeconds(settings.benchmarkDuration, (time) =>
            updateSetting("benchmarkDuration", time),
          )}
        />
      </SettingField>
    </SettingsSection>
  );
}
