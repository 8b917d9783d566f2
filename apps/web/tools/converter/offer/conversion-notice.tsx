/*
 * Turns the state of a flavour conversion into a notice: title, type, message and, for some
 * states, action buttons. describeConversion picks the words by status and leaves the finished
 * conversion to describeResult, which counts what the converter found and chooses between success,
 * warning and error. Nothing here holds state or starts work; the buttons only call the callbacks
 * that came with the state.
 */
import type { ConversionResult } from "@sievelab/regex-converter";
import type { RegexFlavor } from "@sievelab/regex-parser";
import { type TextKey, t } from "@sievelab/translations";
import type { ReactNode } from "react";
import { getFlavorInfo } from "../../../engines/index.ts";
import type { ToastOptions } from "../../../page/index.ts";
import { Button, ToastActions, TranslatedText } from "../../../ui/index.ts";
import styles from "./conversion-notice.module.css";

/** How the conversion after a switch of flavour stands, with what the user can do about it. */
export type ConversionState =
  | {
      status: "offered";
      onConvert: () => void;
      onAlways: () => void;
      onNever: () => void;
      onOpenSettings: () => void;
    }
  | { status: "running" }
  | { status: "failed"; onConvert: () => void }
  | {
      status: "converted";
      result: ConversionResult;
      /** Absent when nothing had to be changed. */
      onUndo?: () => void;
      onOpenConverter: () => void;
    };

/**
 * The message is kept apart from the toast options because showToast takes it as an argument of
 * its own.
 */
type Notice = Pick<ToastOptions, "title" | "type" | "actions"> & { message: ReactNode };

/** Puts it into words. */
export function describeConversion(
  state: ConversionState,
  flavors: { source: RegexFlavor; target: RegexFlavor },
): Notice {
  const target = <FlavorName flavor={flavors.target} />;
  // Each status narrows the union, so a callback can be used only in a case whose state carries
  // it.
  switch (state.status) {
    case "offered":
      return {
        title: t("Regex Converter"),
        type: "info",
        message: (
          <>
            <TranslatedText
              text="Convert your pattern from {1} to {2}?"
              ph1={<FlavorName flavor={flavors.source} />}
              ph2={target}
            />
            <div className={styles.choices}>
              <Button variant="text" text={t("Just once")} onClick={state.onConvert} />
              <Button variant="text" text={t("Always")} onClick={state.onAlways} />
              <Button variant="text" text={t("Never")} onClick={state.onNever} />
            </div>
            <TranslatedText
              className={styles.remark}
              text="You can change this anytime in {1}."
              ph1={<Button variant="text" text={t("settings")} onClick={state.onOpenSettings} />}
            />
          </>
        ),
      };
    case "running":
      return {
        title: t("Converting Pattern"),
        type: "info",
        message: <TranslatedText aria-busy text="Converting to {1}…" ph1={target} />,
      };
    case "failed":
      return {
        title: t("Conversion Failed"),
        type: "error",
        message: <TranslatedText text="Cannot convert to {1} right now." ph1={target} />,
        actions: (
          <ToastActions>
            <Button variant="text" text={t("Retry")} onClick={state.onConvert} />
          </ToastActions>
        ),
      };
    case "converted":
      return describeResult(state, target);
  }
}

function describeResult(
  { result, onUndo, onOpenConverter }: Extract<ConversionState, { status: "converted" }>,
  target: ReactNode,
): Notice {
  const { pattern, replacement } = result;
  // A result may come without a replacement, which then counts as zero issues. One issue in the
  // pattern, one in the replacement and two warnings give errorCount 2 and warningCount 2, so the
  // type is error and the message ends in both counts.
  const errorCount = pattern.issues.length + (replacement?.issues.length ?? 0);
  const warningCount = pattern.warnings.length;
  // Without onUndo this is undefined, which React draws as nothing, so both sets of actions can
  // include it unasked.
  const undo = onUndo && <Button variant="text" text={t("Undo")} onClick={onUndo} />;
  // With nothing found, a missing onUndo means that the texts came out unchanged, and the message
  // says so instead of claiming a conversion.
  if (errorCount + warningCount === 0) {
    return {
      title: t("Conversion Successful"),
      type: "success",
      message: (
        <TranslatedText
          text={onUndo ? "Converted to {1}" : "No changes needed for {1}."}
          ph1={target}
        />
      ),
      actions: <ToastActions>{undo}</ToastActions>,
    };
  }
  return {
    title: t("Conversion Needs Review"),
    type: errorCount > 0 ? "error" : "warning",
    message: (
      <>
        <TranslatedText text="Conversion to {1} may need manual fixes" ph1={target} />
        {countFindings(errorCount, "{1} error", "{1} errors")}
        {countFindings(warningCount, "{1} compatibility warning", "{1} compatibility warnings")}
      </>
    ),
    actions: (
      <ToastActions>
        <Button variant="text" text={t("Open converter")} onClick={onOpenConverter} />
        {undo}
      </ToastActions>
    ),
  };
}

function countFindings(count: number, one: TextKey, many: TextKey): string {
  // Zero gives an empty string, so no stray separator appears; 1 gives the singular text and 3 the
  // plural, each with the count filled in.
  return count > 0 ? ` · ${t(count === 1 ? one : many, count)}` : "";
}

function FlavorName({ flavor }: { flavor: RegexFlavor }) {
  return <strong>{getFlavorInfo(flavor).label}</strong>;
}
