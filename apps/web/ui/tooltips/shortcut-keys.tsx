import { useUiEnvironment } from "../ui-environment.tsx";
import { getKeyLabels, type ShortcutChords } from "./key-names.ts";
import styles from "./shortcut-keys.module.css";

/** The keys of a shortcut on this platform, as plain words or drawn as key caps. */
export function ShortcutKeys({
  shortcut,
  keycaps = false,
}: {
  shortcut: ShortcutChords;
  keycaps?: boolean;
}) {
  const keys = getKeyLabels(shortcut, useUiEnvironment().platform);
  const Key = keycaps ? "kbd" : "span";
  return (
    <span
      role="img"
      aria-label={keys.map(({ label }) => label).join(" + ")}
      className={styles.keys}
    >
      {keys.map(({ text, label, icon: Icon, iconProps }) => (
        <Key key={label} aria-hidden="true">
          {Icon ? <Icon {...iconProps} /> : text}
        </Key>
      ))}
    </span>
  );
}
