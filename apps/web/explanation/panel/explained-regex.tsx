/*
 * Parses a pattern into its explanation and shows either its errors or a summary with a tree of
 * lines. The flags of the whole pattern join the tree as a last line that stands for no token.
 * Which items stand open is kept here, above the tree, so it outlives the time in which errors
 * replace the tree. The errors light up their parts of the pattern through the same event as the
 * tree's lines, and the hint above them depends on what two contexts offer.
 */
import type { RegexData } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { memo, useContext, useMemo } from "react";
import { AssistantLauncherContext, FlavorConversionContext } from "../../connections/index.ts";
import { getFlavorInfo, getRegexParserOptions } from "../../engines/index.ts";
import { RegexTokenText } from "../../regex-display/index.ts";
import { Button, TranslatedText } from "../../ui/index.ts";
import {
  type ExplanationContent,
  emphasisContent,
  messageContent,
} from "../content/explanation-content.ts";
import { renderExplanationContent } from "../content/render-content.tsx";
import { type ExplanationResult, explainPattern } from "../pattern/explain-pattern.ts";
import type { ExplanationNode } from "../pattern/explanation-node.ts";
import { listLabelTokens } from "../pattern/label-parts.ts";
import styles from "./explanation.module.css";
import { hoverExplanationMarker, useClearExplanationHover } from "./explanation-hover.ts";
import { ExplanationTree } from "./explanation-tree.tsx";
import { useOpenItems } from "./open-items.ts";

/** The explanation of a pattern, or what is wrong with it. */
export const ExplainedRegex = memo(function ExplainedRegex({ data }: { data: RegexData }) {
  // Keyed on the object itself: a fresh but equal one has the pattern parsed again, and its new
  // nodes make the open items be worked out anew.
  const result = useMemo(() => explainPattern(data.regex, getRegexParserOptions(data)), [data]);
  const { errors, summary, nodes, globalFlags, labelParts } = result;
  // The array has to stay the same between renders. useOpenItems sets its state during rendering
  // whenever it gets another one, so a new array each time would never let the rendering settle.
  const lines = useMemo(
    () => (globalFlags.length > 0 ? [...nodes, createFlagsNode(globalFlags)] : nodes),
    [nodes, globalFlags],
  );
  const [open, setOpen] = useOpenItems(data.regex, lines);
  return (
    <div className={styles.explanation}>
      {errors.length > 0 ? (
        <PatternErrors {...result} />
      ) : (
        <>
          {summary && <p className={styles.hint}>{renderExplanationContent(summary)}</p>}
          <ExplanationTree nodes={lines} labelParts={labelParts} open={open} setOpen={setOpen} />
        </>
      )}
    </div>
  );
});

/** The flags of the whole pattern, as one more line with what stands beneath it. */
function createFlagsNode(flags: ExplanationContent[]): ExplanationNode {
  // The empty tokenIds keep the line from being selected, and the empty label leaves no piece of
  // pattern to show. With a null token its place in the pattern is -1, which lies before any edit,
  // so whether it stands open is carried over.
  return {
    token: null,
    source: { id: -1, label: [], marker: { primary: undefined } },
    tokenIds: [],
    content: emphasisContent(messageContent("Global pattern flags")),
    isHeading: true,
    continuation: null,
    details: flags,
    children: [],
  };
}

function PatternErrors({ errors, labelParts }: ExplanationResult) {
  useClearExplanationHover();
  return (
    <>
      <ErrorHint />
      <ul className={styles.errors}>
        {errors.map(({ source, content }) => (
          <li
            key={source.id}
            className={styles.row}
            onMouseEnter={() => hoverExplanationMarker(source.marker)}
            onMouseLeave={() => hoverExplanationMarker(null)}
          >
            <span className={styles.text}>
              {source.label.length > 0 && (
                <span className={styles.label}>
                  <RegexTokenText
                    tokens={listLabelTokens(source.label, labelParts)}
                    mode="remove-newlines"
                  />
                </span>
              )}
              <span>{renderExplanationContent(content)}</span>
            </span>
          </li>
        ))}
      </ul>
    </>
  );
}

/** Says what can be done about the errors. */
function ErrorHint() {
  // Either context may hold nothing, which leaves four wordings: with or without a conversion to
  // offer, and each of these with or without the assistant.
  const offer = useContext(FlavorConversionContext);
  const launcher = useContext(AssistantLauncherContext);
  const askAssistant = launcher && (
    <Button
      variant="text"
      text={t("ask the AI assistant")}
      onClick={() => {
        const prompt = t("Fix the errors in the current regex.");
        launcher.startConversation({ prompt }, "parser-error");
      }}
    />
  );
  if (!offer) {
    return askAssistant ? (
      <TranslatedText
        tag="p"
        className={styles.hint}
        text="This pattern has errors, review the details below or {1}."
        ph1={askAssistant}
      />
    ) : (
      <p className={styles.hint}>{t("This pattern has errors, review the details below.")}</p>
    );
  }
  // {4} occurs only in the wording with the assistant, so a missing launcher leaves no gap in the
  // sentence.
  return (
    <TranslatedText
      tag="p"
      className={styles.hint}
      text={
        askAssistant
          ? "Your regex was valid in {1} but has errors in {2}. {3}, review the details below, or {4}."
          : "Your regex was valid in {1} but has errors in {2}. {3} or review the details below."
      }
      ph1={<strong>{getFlavorInfo(offer.sourceFlavor).label}</strong>}
      ph2={<strong>{getFlavorInfo(offer.targetFlavor).label}</strong>}
      ph3={<Button variant="text" text={t("Try Regex Converter")} onClick={offer.onConvert} />}
      ph4={askAssistant}
    />
  );
}
