import { t } from "@sievelab/translations";
import { useActiveRegex, useActiveRegexReader, useAppSelector } from "../../store/index.ts";
import { CopyButton } from "../../ui/index.ts";
import { explanationToText } from "../pattern/explanation-text.ts";
import { explainRegex } from "./explain-regex.ts";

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
        return data?.regex ? explanationToText(explainRegex(data), { verbose: isVerbose }) : null;
      }}
    />
  );
}
