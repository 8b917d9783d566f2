import { getTokenHighlight, type Token } from "@sievelab/regex-parser";
import { type ReactNode, useEffect } from "react";
import { explainTokenBrief, renderExplanationContent } from "../../../explanation/index.ts";
import { appEvents } from "../../../page/index.ts";
import { ErrorBoundary } from "../../../ui/index.ts";
import styles from "./token-tooltip.module.css";

/** Says in a line what a token means, or what is wrong with it. */
function TokenTooltip({ token }: { token: Token }) {
  const brief = explainTokenBrief(token);
  useEffect(() => {
    appEvents.emit("patternToken:hover", getTokenHighlight(token).primary ?? null);
    return () => void appEvents.emit("patternToken:hover", null);
  }, [token]);
  if (!brief) return nothing;
  return (
    <div className={styles.tooltip}>
      <strong>{renderExplanationContent(brief.title)}</strong>
      {" · "}
      {renderExplanationContent(brief.content)}
    </div>
  );
}

const nothing = <span className={styles.nothing} />;

/** The content of the tooltip over a token. A token that cannot be explained costs only that. */
export function renderTokenTooltip(token: Token): ReactNode {
  const { start, end } = token.position;
  return (
    <ErrorBoundary key={`${start}-${end}`} fallback={() => nothing}>
      <TokenTooltip token={token} />
    </ErrorBoundary>
  );
}
