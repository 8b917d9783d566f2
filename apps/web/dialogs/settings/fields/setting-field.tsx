import { Field } from "@base-ui/react/field";
import { type ReactNode, useContext } from "react";
import { SettingSearchResult } from "../search/setting-search-result.tsx";
import { SettingsSearchContext } from "../search/settings-search-context.ts";
import type { SettingName } from "../settings-access.ts";
import styles from "./setting-field.module.css";
import { useSettingTarget } from "./setting-target.ts";

export interface SettingFieldProps {
  name: SettingName;
  label: string;
  /** Says more beneath the control. */
  helpText?: ReactNode;
  /** Words by which the search finds the field, beside its label and help text. */
  searchTerms?: readonly string[];
  disabled?: boolean;
}

interface FieldProps extends SettingFieldProps {
  /** A press on the label reaches the control; not for one that would open a list. */
  nativeLabel?: boolean;
  /** For a control that must be told where its help text is. */
  helpId?: string;
  children: ReactNode;
}

/** A setting with its control; among the results of a search, the way to it. */
export function SettingField(props: FieldProps) {
  const isSearching = useContext(SettingsSearchContext) !== null;
  return isSearching ? <SettingSearchResult {...props} /> : <FieldRow {...props} />;
}

function FieldRow({
  name,
  label,
  helpText,
  disabled,
  nativeLabel = false,
  helpId,
  children,
}: FieldProps) {
  const { ref, isTarget } = useSettingTarget(name);
  return (
    <Field.Root
      ref={ref}
      role="group"
      aria-label={label}
      className={styles.field}
      disabled={disabled}
      data-highlighted={isTarget || undefined}
    >
      <Field.Label
        nativeLabel={nativeLabel}
        render={nativeLabel ? undefined : <span />}
        className={styles.label}
      >
        {label}
      </Field.Label>
      <div className={styles.control}>{children}</div>
      {helpText && (
        <Field.Description id={helpId} render={<div />} className={styles.help}>
          {helpText}
        </Field.Description>
      )}
    </Field.Root>
  );
}
