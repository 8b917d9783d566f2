import { t } from "@sievelab/translations";
import type { LineEndingMode } from "../../../page/formats/index.ts";

/** The choices of what an editor does with line breaks, in the order in which they are shown. */
export function getLineEndingOptions(): { value: LineEndingMode; label: string }[] {
  return [
    { value: "auto", label: t("Auto") },
    { value: "LF", label: t("LF · Unix (\\n)") },
    { value: "CRLF", label: t("CRLF · Windows (\\r\\n)") },
    { value: "CR", label: t("CR · Classic Mac OS (\\r)") },
  ];
}
