/*
 * Offers a button that copies the active pattern's explanation, worded by the user's copy style,
 * and is disabled while the pattern is empty.
 */
import { t } from "@sievelab/translations";
import { useActiveRegex, useActiveRegexReader, useAppSelector } from "../../store/index.ts";
import { CopyButton } from "../../ui/index.ts";

/** Copies the explanation of the active pattern as text. */
export function CopyExplanationButton() {
  const isEmpty = !useActiveRegex()?.regex;
  const readRegex = useActiveRegexReader();
  const isVerbose = useAppSelector(({ settings }) => settings.copyExplanationStyle === "verbose");
  return (
    <CopyButton
      disabled={isEmpty}
      tooltip={
        isEmpty ? t("Enter a regular expression to copy its explanation") : t("Copy explanation")
      }
      getCopyText={() => {
        // Read on copying, not on rendering, so the text follows the pattern as it is then.
        const data = readRegex()?.data;
        if (!data?.regex) return null;
        return import("./explain-as-text.ts").then((it) => it.explainAsText(data, isVerbose));
      }}
    />
  );
}
