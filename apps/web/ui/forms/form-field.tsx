import { Field } from "@base-ui/react/field";
import type { ReactNode } from "react";
import { joinClasses } from "../class-names.ts";
import styles from "./form-field.module.css";

interface FormFieldProps {
  header: string;
  /** Names the field's value in its form. */
  name: string;
  disabled?: boolean;
  required?: boolean;
  children: ReactNode;
}

/** A control under its label. */
export function FormField({ header, name, disabled, required = false, children }: FormFieldProps) {
  return (
    <Field.Root name={name} disabled={disabled} className={styles.field}>
      <Field.Label nativeLabel={false} render={<div />} className={styles.label}>
        {header}
        {required && " *"}
      </Field.Label>
      {children}
    </Field.Root>
  );
}

/** Fields under each other, each close to its own label. */
export function FormFieldGroup({
  children,
  className,
}: {
  children: ReactNode;
  className?: string;
}) {
  return <div className={joinClasses(styles.group, className)}>{children}</div>;
}
