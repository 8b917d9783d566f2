import type { ComponentProps, ElementType, ReactNode } from "react";
import { joinClasses } from "../class-names.ts";
import { Tooltip } from "../tooltips/tooltip.tsx";
import styles from "./meta-list.module.css";

type FactColor = "positive" | "negative" | "muted";

interface MetaListProps extends Omit<ComponentProps<"ul">, "color"> {
  as?: ElementType;
  /** False keeps the facts on one line, where the last one gives way first. */
  wrap?: boolean;
  variant?: "plain" | "boxed";
  /** The facts say that something is wrong. */
  error?: boolean;
  color?: FactColor;
}

/** Short facts side by side, told apart by the space between them. */
export function MetaList({
  as: Tag = "ul",
  className,
  wrap = true,
  variant = "plain",
  error = false,
  color,
  ...rest
}: MetaListProps) {
  return (
    <Tag
      className={joinClasses(styles.list, className)}
      data-wrap={wrap || undefined}
      data-variant={variant}
      data-error={error || undefined}
      data-color={color}
      {...rest}
    />
  );
}

/** All other properties go to the value, which can then be a button or an image within the list. */
interface MetaListItemProps extends Omit<ComponentProps<"span">, "color"> {
  as?: ElementType;
  children?: ReactNode;
  color?: FactColor;
  emphasis?: "strong";
  /** Cuts the value to one line; all of it is then in a tooltip. */
  truncate?: boolean;
  /** Shows all of the value or nothing of it. */
  whole?: boolean;
}

/** One fact of a list. */
export function MetaListItem({
  as: Tag = "li",
  children,
  color,
  emphasis,
  className,
  truncate = false,
  whole = false,
  ...rest
}: MetaListItemProps) {
  const Value = emphasis === "strong" ? "strong" : "span";
  return (
    <Tag
      className={joinClasses(styles.item, className)}
      data-color={color}
      data-whole={whole || undefined}
    >
      {truncate ? (
        <Tooltip multiline onlyOnOverflow>
          <Value tabIndex={0} className={styles.truncated} {...rest}>
            {children}
          </Value>
        </Tooltip>
      ) : (
        <Value className={styles.value} {...rest}>
          {children}
        </Value>
      )}
    </Tag>
  );
}
