import { Field } from "@base-ui/react/field";
import { t } from "@sievelab/translations";
import { useEffect, useId, useRef } from "react";
import { useAppSelector } from "../../store/index.ts";
import { Callout, SectionHeading } from "../../ui/index.ts";
import type { SettingField, SettingsAccess } from "./setting-fields.tsx";
import type { SettingsSection } from "./settings-navigation.tsx";
import styles from "./settings-section.module.css";

/** How long the field that the user was sent to stands out, in milliseconds. */
const HIGHLIGHT_TIME = 8000;

/** What the keyboard reaches of a field. */
const CONTROL = `:is(input, button, [tabindex]):not([tabindex="-1"], :disabled)`;
/** Of a row of segments: it is the way in, though the row opens itself to the keyboard only later. */
const CHOSEN_SEGMENT = `[aria-pressed="true"]:enabled`;

/** Where the user is sent, a new record each time: it may be the same setting once more. */
export interface SettingTarget {
  name: string;
}

interface SectionFieldsProps extends SettingsAccess {
  section: SettingsSection;
  /** The setting that the user was sent to, while it stands out. */
  target: SettingTarget | null;
  onHighlightEnd: () => void;
}

/** Settings that belong together. */
export function SectionFields({ section, target, ...rest }: SectionFieldsProps) {
  const { id, title, helpText, fields } = section;
  const headingId = `${id}-heading`;
  return (
    <section id={id} aria-labelledby={headingId} className={styles.section}>
      <SectionHeading id={headingId} text={t(title)} className={styles.heading} />
      {helpText && <p className={styles.introduction}>{t(helpText)}</p>}
      <div>
        {fields.map((field) => (
          <SettingRow
            key={field.name}
            field={field}
            target={field.name === target?.name ? target : null}
            {...rest}
          />
        ))}
      </div>
    </section>
  );
}

interface SettingRowProps extends SettingsAccess {
  field: SettingField;
  target: SettingTarget | null;
  onHighlightEnd: () => void;
}

/** A setting with its control. It comes into view when the user was sent to it. */
function SettingRow({ field, target, onHighlightEnd, ...access }: SettingRowProps) {
  const { needsAccount = false, hasNativeLabel = false, helpText, getWarning } = field;
  const isSignedIn = useAppSelector(({ user }) => user.signedIn);
  const ref = useRef<HTMLDivElement>(null);
  const helpId = useId();
  const label = t(field.label);
  const warning = getWarning?.(access.settings);
  const help = warning ? <Callout tone="warning">{warning}</Callout> : helpText && t(helpText);
  const disabled = needsAccount && !isSignedIn;

  useEffect(() => {
    if (!target) return;
    const row = ref.current!;
    row.scrollIntoView({ block: "center", behavior: "instant" });
    const control = row.querySelector(CHOSEN_SEGMENT) ?? row.querySelector(CONTROL);
    if (control instanceof HTMLElement) control.focus({ preventScroll: true });
    const timer = setTimeout(onHighlightEnd, HIGHLIGHT_TIME);
    return () => clearTimeout(timer);
  }, [target, onHighlightEnd]);

  return (
    <Field.Root
      ref={ref}
      role="group"
      aria-label={label}
      className={styles.field}
      disabled={disabled}
      data-highlighted={target !== null || undefined}
    >
      <Field.Label
        nativeLabel={hasNativeLabel}
        render={hasNativeLabel ? undefined : <span />}
        className={styles.label}
      >
        {label}
      </Field.Label>
      <div className={styles.control}>
        {field.renderControl({ ...access, label, disabled, helpId: help ? helpId : undefined })}
      </div>
      {help && (
        <Field.Description id={helpId} render={<div />} className={styles.help}>
          {help}
        </Field.Description>
      )}
    </Field.Root>
  );
}
