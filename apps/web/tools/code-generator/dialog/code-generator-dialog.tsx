/*
 * Shows the code generated for a pattern in a full-screen dialog with a language picker, copy and
 * download buttons and a footer of links. The picked language, the request and the conversion mode
 * go through `generateCode`, whose result is either ready, with code and a file name, or not, with
 * a message. The view, the copy button and the download all read that one result, so they hand out
 * the same text. A notice can come with both outcomes: its reasons stand in a callout above the
 * code, or inside the empty state.
 */
import { type TextKey, t } from "@sievelab/translations";
import { CodeXml, Settings } from "lucide-react";
import { useMemo, useState } from "react";
import { SettingsDialogTrigger } from "../../../connections/index.ts";
import { renderExplanationContent } from "../../../explanation/index.ts";
import { DownloadButton } from "../../../exports/index.ts";
import { useAppSelector } from "../../../store/index.ts";
import {
  Button,
  Callout,
  CopyButton,
  EmptyState,
  FullscreenDialogLayout,
  Link,
  SearchableSelect,
  TranslatedText,
} from "../../../ui/index.ts";
import { CODE_LANGUAGES } from "../code-language-names.ts";
import {
  CANNOT_WRITE_PATTERN,
  type CodeRequest,
  codeLanguages,
  generateCode,
} from "../code-languages.ts";
import type { PatternNotice } from "../writing/pattern-notice.ts";
import styles from "./code-generator-dialog.module.css";
import { HighlightedCode } from "./highlighted-code.tsx";

/**
 * Heads the callout when the notice is no failure; `{1}` takes the label of the language.
 */
const DIFFERS: TextKey = "This pattern can match differently in {1}.";

interface CodeGeneratorDialogProps {
  title: string;
  /**
   * The record may be new on each render, but its `input` should keep its identity while nothing
   * in it changes.
   */
  request: CodeRequest;
  /** The language to begin with; the first one when it names none. */
  defaultLanguage: string;
}

/** Shows the code in the chosen language, to be copied or saved. */
export function CodeGeneratorDialog({ title, request, defaultLanguage }: CodeGeneratorDialogProps) {
  // The prop merely seeds this state: if it changes while the dialog stays mounted, the choice
  // stays as it was.
  const [chosen, setChosen] = useState(defaultLanguage);
  // This gives back an entry of the list itself and not a copy, so `language` can serve as a
  // dependency of the memo.
  const language = CODE_LANGUAGES.find(({ value }) => value === chosen) ?? CODE_LANGUAGES[0];
  const { mode, input } = request;
  const conversionMode = useAppSelector(({ settings }) => settings.regexConversionMode);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the request is a new record each time, what it holds is not
  const result = useMemo(
    () => generateCode(language.value, request, conversionMode),
    [language, mode, input, conversionMode],
  );
  // A constant that holds the check still narrows `result`, so the branches below may read `code`
  // and `filename`, or else `message`.
  const isReady = result.status === "ready";
  const { notice } = result;
  const { syntax, reference, testFile } = codeLanguages[language.value];
  // Programs get no link to a framework. `testFile` may be absent, and then the link and the dot
  // before it are both left out.
  const framework = mode === "unitTests" ? testFile?.framework : undefined;
  // Both buttons ask for the text when they need it, and get null as long as no code is ready.
  const getCode = () => (isReady ? result.code : null);
  return (
    <FullscreenDialogLayout
      title={title}
      toolbarControls={
        <SearchableSelect<string>
          variant="ghost"
          aria-label={t("Language // of a program")}
          searchPlaceholder={t("Search languages...")}
          emptyText={t("No languages match your search.")}
          options={CODE_LANGUAGES}
          value={language.value}
          onValueChange={setChosen}
        />
      }
      toolbarActions={
        <>
          <CopyButton tooltip={t("Copy code")} disabled={!isReady} getCopyText={getCode} />
          <DownloadButton
            filename={isReady ? result.filename : ""}
            tooltip={t("Download code")}
            disabled={!isReady}
            getContent={getCode}
          />
        </>
      }
      footerLeading={
        isReady && (
          <>
            <TranslatedText
              text="Review generated code before using it. {1}"
              ph1={
                <Link to={reference} absolute withExternalIcon target="_blank">
                  {t("{1} regex reference", language.label)}
                </Link>
              }
            />
            {framework && (
              <>
                {" · "}
                <Link to={framework.url} absolute withExternalIcon target="_blank">
                  {t("{1} documentation", framework.name)}
                </Link>
              </>
            )}
          </>
        )
      }
      footerActions={
        isReady && (
          <SettingsDialogTrigger
            payload="defaultCodeGenLanguage"
            render={<Button variant="text" icon={Settings} text={t("Code generator settings")} />}
          />
        )
      }
    >
      {isReady && notice && (
        <Callout className={styles.notice} tone={notice.isFailure ? "error" : "warning"}>
          {t(notice.isFailure ? CANNOT_WRITE_PATTERN : DIFFERS, language.label)}
          <Reasons notice={notice} />
        </Callout>
      )}
      {isReady ? (
        <HighlightedCode code={result.code} syntax={syntax} />
      ) : (
        <EmptyState icon={CodeXml}>
          {result.message}
          {notice && <Reasons notice={notice} />}
        </EmptyState>
      )}
    </FullscreenDialogLayout>
  );
}

/** Why a language reads the pattern in another way, or not at all. */
function Reasons({ notice }: { notice: PatternNotice }) {
  return (
    <ul className={styles.reasons}>
      {notice.reasons.map((reason, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the reasons of a notice never move
        <li key={index}>{renderExplanationContent(reason)}</li>
      ))}
    </ul>
  );
}
