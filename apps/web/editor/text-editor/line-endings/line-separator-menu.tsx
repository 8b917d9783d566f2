/*
 * Draws a button with the current line ending that opens a menu of the others. Picking one
 * converts the whole text through setLineEnding, while the last item leads to the settings dialog,
 * where the default is kept.
 */
import { Menu } from "@base-ui/react/menu";
import type { EditorView } from "@codemirror/view";
import { t } from "@sievelab/translations";
import { Check, ChevronUp, Settings } from "lucide-react";
import { memo } from "react";
import { settingsDialogHandle } from "../../../connections/index.ts";
import type { LineEnding } from "../../../page/formats/index.ts";
import { Button, MenuGroup, MenuItem, MenuPopup, MenuSeparator } from "../../../ui/index.ts";
import { getLineEndingOptions } from "./line-ending-options.ts";
import { setLineEnding } from "./line-ending-state.ts";

interface LineSeparatorMenuProps {
  view: EditorView;
  /**
   * Passed beside the view because the view stays the same object when its state changes, and memo
   * would then skip the redraw.
   */
  current: LineEnding;
  readOnly: boolean;
}

/** Shows the line ending of a text and changes it. */
export const LineSeparatorMenu = memo(function LineSeparatorMenu({
  view,
  current,
  readOnly,
}: LineSeparatorMenuProps) {
  // "auto" is left out, as a text always has one definite ending. The current one stays clickable:
  // in a text with mixed breaks, choosing it converts the rest.
  return (
    <Menu.Root>
      <Menu.Trigger
        disabled={readOnly}
        aria-label={`${t("Line Separator")}: ${current}`}
        render={<Button variant="text" text={current} endAdornment={<ChevronUp aria-hidden />} />}
      />
      <MenuPopup side="top" align="end">
        <MenuGroup label={t("Line Separator")}>
          {getLineEndingOptions().map(
            ({ value, label }) =>
              value !== "auto" && (
                <MenuItem
                  key={value}
                  aria-current={value === current}
                  endAdornment={value === current && <Check />}
                  onClick={() => setLineEnding(view, value)}
                >
                  {label}
                </MenuItem>
              ),
          )}
        </MenuGroup>
        <MenuSeparator />
        <MenuItem
          icon={Settings}
          onClick={() => settingsDialogHandle.openWithPayload("lineEnding")}
        >
          {t("Change default")}
        </MenuItem>
      </MenuPopup>
    </Menu.Root>
  );
});
