/*
 * Offers the parts of a match export as checkboxes in a popover. The choice is held by the caller:
 * it comes in as `parts`, and each change goes back as a whole new list. In the TEXT format some
 * boxes are disabled, but what was checked stays in `parts` and counts again when the format
 * changes.
 */
import { CheckboxGroup } from "@base-ui/react/checkbox-group";
import { type TextKey, t } from "@sievelab/translations";
import { SlidersHorizontal } from "lucide-react";
import { Checkbox, IconButton, InfoPopover } from "../../ui/index.ts";
import type { ExportFormat } from "../export-format.ts";
import styles from "./export-options.module.css";
import type { MatchExportPart } from "./match-export-text.ts";

/**
 * The order here is both the order of the boxes and that of the reported parts, as the chosen
 * values are filtered through this list. Checking "match-text" after "position" still reports
 * "match-text" first. `inText` marks the boxes that stay usable for TEXT.
 */
const options: readonly { part: MatchExportPart; label: TextKey; inText?: boolean }[] = [
  { part: "full-match", label: "Full Match", inText: true },
  { part: "match-text", label: "Match Text", inText: true },
  { part: "match-number", label: "Match Number" },
  { part: "group-name", label: "Group Name" },
  { part: "group-number", label: "Group Number" },
  { part: "position", label: "Position" },
  { part: "non-participating-groups", label: "Non-Participating Groups" },
];

interface ExportOptionsProps {
  format: ExportFormat;
  parts: readonly MatchExportPart[];
  onPartsChange: (parts: MatchExportPart[]) => void;
  /**
   * Disables the button that opens the popover, not the boxes.
   */
  disabled: boolean;
}

/** Lets the user choose what an export of matches holds. */
export function ExportOptions({ format, parts, onPartsChange, disabled }: ExportOptionsProps) {
  const title = t("Export options");
  return (
    <InfoPopover
      title={title}
      align="end"
      side="bottom"
      trigger={
        <IconButton variant="ghost" icon={SlidersHorizontal} tooltip={title} disabled={disabled} />
      }
    >
      <CheckboxGroup
        className={styles.options}
        aria-label={title}
        value={[...parts]}
        onValueChange={(chosen) =>
          onPartsChange(options.map(({ part }) => part).filter((part) => chosen.includes(part)))
        }
      >
        {options.map(({ part, label, inText = false }) => (
          <Checkbox key={part} value={part} disabled={format === "TEXT" && !inText}>
            {t(label)}
          </Checkbox>
        ))}
      </CheckboxGroup>
    </InfoPopover>
  );
}
