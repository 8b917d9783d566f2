import { t } from "@sievelab/translations";
import { memo, type Ref } from "react";
import Markdown, { type Components } from "react-markdown";
import remarkGfm from "remark-gfm";
import { Link } from "../buttons/link.tsx";
import { joinClasses } from "../class-names.ts";
import styles from "./markdown-container.module.css";

/** Everything else is left out together with its content: these texts come from other people. */
const allowedElements = (
  "a blockquote br code del em h1 h2 h3 h4 h5 h6 hr li ol p pre strong " +
  "table tbody td th thead tr ul"
).split(" ");

const components: Components = {
  a: ({ href = "", children }) => (
    <Link
      absolute
      to={href}
      target="_blank"
      rel="ugc nofollow noopener noreferrer"
      withExternalIcon
    >
      {children}
    </Link>
  ),
  table: ({ children }) => (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: by keyboard it scrolls only with the focus
    <section aria-label={t("Table")} tabIndex={0} className={styles.table}>
      <table>{children}</table>
    </section>
  ),
};

export interface MarkdownContainerProps {
  /** The markdown text. */
  children: string;
  className?: string;
  ref?: Ref<HTMLDivElement>;
}

/** A text in markdown, without what could reach out of it. */
export const MarkdownContainer = memo(function MarkdownContainer({
  children,
  className,
  ref,
}: MarkdownContainerProps) {
  return (
    <div ref={ref} className={joinClasses(styles.container, className)}>
      <Markdown
        skipHtml
        allowedElements={allowedElements}
        components={components}
        remarkPlugins={[remarkGfm]}
      >
        {children}
      </Markdown>
    </div>
  );
});
