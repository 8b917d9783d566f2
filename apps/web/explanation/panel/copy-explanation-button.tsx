import { t } from "@sievelab/translations";
import { getRegexParserOptions } from "../../engines/index.ts";
import { useActiveRegex, useActiveRegexReader, useAppSelector } from "../../store/index.ts";
import { CopyButton } from "../../ui/index.ts";
import { explainPattern } from "../pattern/explain-pattern.ts";
import { explanationToText } from "../pattern/explanation-text.ts";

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
        const data = readRegex()?.data;
        if (!data?.regex) return null;
        const explanation = explainPattern(data.regex, getRegexParserOptions(data));
        return explanationToText(explanation, { verbose: isVerbose });
      }}
    />
  );
}
