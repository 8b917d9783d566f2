import { CircleAlert, CircleCheck, Info, TriangleAlert } from "lucide-react";
import type { IconComponent } from "../icons/icon.ts";
import { SpinnerIcon } from "../indicators/spinner.tsx";
import styles from "./tone-icon.module.css";

/** What a notice is about: each tone has an icon, since no colour may stand alone. */
export type Tone = "error" | "loading" | "warning" | "info" | "success";

const icons: Record<Tone, IconComponent> = {
  error: CircleAlert,
  loading: SpinnerIcon,
  warning: TriangleAlert,
  info: Info,
  success: CircleCheck,
};

/** The coloured icon before the text of a notice, level with its first line. */
export function ToneIcon({ tone }: { tone: Tone }) {
  const Icon = icons[tone];
  return (
    <span className={styles.icon} data-tone={tone} aria-hidden="true">
      <Icon />
    </span>
  );
}
