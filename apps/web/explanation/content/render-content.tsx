/*
 * Turns the tree of an explanation content into React nodes. One function chooses by the shape and
 * `type` of a content and calls itself for whatever is nested in it, so labels, details, list
 * items and message values may be contents of any kind. Messages are translated, cut at their
 * placeholders and then rendered as lists. It is a plain function without hooks; what depends on
 * settings or on focus is read by the components that it returns, so those need their providers
 * when they are rendered.
 */
import { getTranslation, t } from "@sievelab/translations";
import { createContext, Fragment, type ReactNode, useContext } from "react";
import { getTokenClassName } from "../../regex-display/index.ts";
import { Tooltip, WhitespaceText } from "../../ui/index.ts";
import styles from "./content.module.css";
import {
  type DetailContent,
  type ExplanationContent,
  type FlagContent,
  isContentList,
  type SyntaxContent,
} from "./explanation-content.ts";
import { splitMessageTemplate } from "./message-template.ts";
import { NumberWithRadices, RadixNumber } from "./radix-numbers.tsx";
import { LiteralText, SyntaxKeyword, SyntaxSample } from "./syntax-text.tsx";

/** Shows a content as rich text, in the page's language. */
export function renderExplanationContent(content: ExplanationContent): ReactNode {
  // Has to come before the `typeof` check, because `typeof null` is "object" too.
  if (content === null || content === undefined) return null;
  if (typeof content !== "object") return content;
  // A list is an object as well, so it is told apart before `type` is read.
  if (isContentList(content)) return renderList(content);
  switch (content.type) {
    case "message":
      // Translated before it is split: a language may put the values in another order.
      return renderList(splitMessageTemplate(getTranslation(content.template), content.values));
    case "syntax":
      return renderSyntax(content);
    case "literal":
      return <LiteralText text={content.text} />;
    case "comment":
      return (
        <>
          {renderExplanationContent(content.label)}
          {content.text && ` ${content.text}`}
        </>
      );
    case "number": {
      // With `notation` the number becomes a bracketed note that also lists the bases from the
      // settings; without it, only the number in its own base is shown.
      const Tag = content.notation ? NumberWithRadices : RadixNumber;
      return <Tag value={content.value} radix={content.radix} />;
    }
    case "emphasis": {
      const Tag = content.style === "strong" ? "strong" : "span";
      return (
        <Tag className={styles[content.style]}>{renderExplanationContent(content.content)}</Tag>
      );
    }
    case "detail":
      return <Detail {...content} />;
    case "lines":
      return (
        <span className={styles.lines}>
          {content.items.map(
            (item, index) =>
              item !== null &&
              item !== undefined && (
                // biome-ignore lint/suspicious/noArrayIndexKey: the lines of a content never move
                <span key={index}>{renderExplanationContent(item)}</span>
              ),
          )}
        </span>
      );
    case "flag":
      return renderFlag(content);
    default:
      throw new Error(`Unknown explanation content ${JSON.stringify(content)}`);
  }
}

/** Whether the Tab key stops at what tells more; in a list only at those of the present line. */
export const DetailFocusContext = createContext(true);

function Detail({ content, details, warning }: DetailContent) {
  // With -1 the element leaves the Tab order but can still take focus from a script or a click.
  // Without a provider the default `true` makes each detail a stop.
  const isStop = useContext(DetailFocusContext);
  return (
    <Tooltip multiline text={renderExplanationContent(details)}>
      <span tabIndex={isStop ? 0 : -1} className={styles.detail} data-warning={warning}>
        {renderExplanationContent(content)}
      </span>
    </Tooltip>
  );
}

function renderList(items: readonly ExplanationContent[]): ReactNode {
  return items.map((item, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of a content never move
    <Fragment key={index}>{renderExplanationContent(item)}</Fragment>
  ));
}

/**
 * The token counts only for kinds other than "keyword" and "sample". Code without a token falls
 * back to the plain keyword look, in a `code` element.
 */
function renderSyntax({ kind, content, token }: SyntaxContent): ReactNode {
  const text = String(content);
  if (kind === "keyword") return <SyntaxKeyword>{text}</SyntaxKeyword>;
  if (kind === "sample") return <SyntaxSample>{text}</SyntaxSample>;
  if (!token) return <SyntaxKeyword element="code">{text}</SyntaxKeyword>;
  return (
    <code className={getTokenClassName(token)}>
      <WhitespaceText minimal text={text} mode="remove-newlines" />
    </code>
  );
}

function renderFlag({ prefix, content, disabled, value }: FlagContent): ReactNode {
  // `del` draws the line through a disabled flag. Its label says the same in words and takes the
  // plain `value`, since `prefix` may be a rich content that does not fit into an attribute.
  const Prefix = disabled ? "del" : "span";
  return (
    <>
      <Prefix
        className={styles.flag}
        aria-label={disabled ? t("Disabled flag {1}", value) : undefined}
      >
        {renderExplanationContent(prefix)}
      </Prefix>{" "}
      {renderExplanationContent(content)}
    </>
  );
}
