/*
 * Draws one focusable icon for an analysis without a result: a spinner while it loads, a muted
 * shield when idle, a negative alert when it failed.
 */
import { t } from "@sievelab/translations";
import { CircleAlert, ShieldAlert } from "lucide-react";
import { MetaListItem, SpinnerIcon, Tooltip } from "../../ui/index.ts";

/** Stands where there is no result to show. */
export function RedosStatusBadge({ status }: { status: "loading" | "idle" | "error" }) {
  if (status === "loading") {
    return (
      <MetaListItem role="img" tabIndex={0} aria-label={t("Loading ReDoS analysis")} aria-disabled>
        <SpinnerIcon />
      </MetaListItem>
    );
  }
  // Loading has returned above, so whatever isn't an error here is idle. The same text serves as
  // tooltip and as accessible name.
  const hasFailed = status === "error";
  const text = hasFailed ? t("ReDoS analysis failed") : t("ReDoS Analysis");
  return (
    <Tooltip text={text}>
      <MetaListItem
        role="img"
        tabIndex={0}
        aria-label={text}
        color={hasFailed ? "negative" : "muted"}
      >
        {hasFailed ? <CircleAlert /> : <ShieldAlert />}
      </MetaListItem>
    </Tooltip>
  );
}
