import type { Token } from "@sievelab/regex-parser";
import { t } from "@sievelab/translations";
import { MetaListItem } from "../ui/index.ts";
import { describeFirstError } from "./first-error.ts";

/** Says in a list of facts what is wrong with a replacement. */
export function ReplacementErrorBadge({ tokens }: { tokens: readonly Token[] }) {
  return (
    <MetaListItem truncate emphasis="strong">
      {describeFirstError(tokens) || t("Error in substitution")}
    </MetaListItem>
  );
}
