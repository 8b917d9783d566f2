/*
 * Formats the active pattern on the regex:format event and writes the result back to the editor.
 * start takes a snapshot, and run formats it and shows a toast, or opens a question if the pattern
 * needs free spacing; confirming sends the same snapshot through run again with the x flag. As
 * loading and the question take time, the snapshot is compared with the editor before anything is
 * written.
 */
import { AlertDialog } from "@base-ui/react/alert-dialog";
import type { RegexData } from "@sievelab/schemas";
import { type TextKey, t } from "@sievelab/translations";
import { useEffect, useRef } from "react";
import { getRegexParserOptions, normalizeFlags } from "../../engines/index.ts";
import {
  appEvents,
  showToast,
  type ToastOptions,
  trackEvent,
  useNewFeatureIndicator,
} from "../../page/index.ts";
import {
  isSameRegex,
  type RegexSource,
  useActiveRegexEditor,
  useActiveRegexReader,
  useAppStore,
} from "../../store/index.ts";
import { AlertDialogRoot, PortalConfirmDialogPopup } from "../../ui/index.ts";

/** The pattern as it was when formatting began. */
interface Snapshot {
  source: RegexSource;
  data: RegexData;
}

const questionHandle = AlertDialog.createHandle<Snapshot>();

/**
 * Keyed by result status. requires-free-spacing has no entry, because run opens the question and
 * returns before the lookup.
 */
const notices = {
  success: ["The pattern was successfully formatted.", "success"],
  "no-change": ["The pattern is already formatted", "info"],
  unavailable: ["Cannot format regex right now", "warning"],
  "changes-meaning": [
    "The pattern stays as it is: formatting would change what it matches.",
    "warning",
  ],
  "pattern-error": ["Fix the regex errors before formatting.", "warning"],
  "not-formattable": ["This regex flavor does not support formatting.", "warning"],
} as const satisfies Record<string, readonly [message: TextKey, type: ToastOptions["type"]]>;

/** Formats the active pattern when asked to, and asks before it sets a flag for that. */
export function FormatRegexHost() {
  const store = useAppStore();
  const readActiveRegex = useActiveRegexReader();
  const { canEditRegex, update } = useActiveRegexEditor();
  const { markSeen } = useNewFeatureIndicator({ id: "pro-format-regex" });
  // A ref changes at once and without a render, so a second request in the same tick already sees
  // it.
  const isFormatting = useRef(false);

  // No active pattern counts as changed.
  function isUnchanged({ source, data }: Snapshot): boolean {
    const present = readActiveRegex();
    return (
      present !== null &&
      JSON.stringify(present.source) === JSON.stringify(source) &&
      isSameRegex(present.data, data)
    );
  }

  /** Formats for other flags than the pattern's own when these bring free spacing. */
  async function format({ data }: Snapshot, flags: string) {
    const { formatRegexIndentationWidth, formatRegexMaxLineWidth } = store.getState().settings;
    const layout = {
      indentationWidth: formatRegexIndentationWidth,
      maxLineWidth: formatRegexMaxLineWidth,
    };
    const parserOptions = getRegexParserOptions(data);
    try {
      const { formatForFreeSpacing, formatRegex } = await import("@sievelab/regex-formatter");
      // Equal flags mean an ordinary run. Other flags come only from enableFreeSpacing: the regex
      // is still parsed under its own flags, and the new ones are passed beside it.
      return flags === data.flags
        ? formatRegex(data.regex, parserOptions, layout)
        : formatForFreeSpacing(data.regex, parserOptions, flags, layout);
    } catch (error) {
      console.error("Unable to format the pattern", error);
      // A failed import or formatter becomes an ordinary result, so run still resets isFormatting
      // and can show a notice.
      return { status: "unavailable" } as const;
    }
  }

  async function run(snapshot: Snapshot, flags = snapshot.data.flags): Promise<void> {
    isFormatting.current = true;
    const result = await format(snapshot, flags);
    isFormatting.current = false;
    // An edit made during the wait wins: the result is dropped without a notice, since writing it
    // would overwrite newer text.
    if (!isUnchanged(snapshot)) return;
    if (result.status === "requires-free-spacing") {
      questionHandle.openWithPayload(snapshot);
      return;
    }
    if (result.status === "success") {
      // Regex and flags go in one update, as a layout made for free spacing would match
      // differently without its flag.
      update({ regex: result.formattedRegex, flags });
      appEvents.emit("regex:formatted");
    }
    const [message, type] = notices[result.status];
    showToast(t(message), { type });
  }

  function start(): void {
    if (isFormatting.current) {
      showToast(t("The regular expression is already being formatted"), { type: "warning" });
      return;
    }
    const snapshot = readActiveRegex();
    if (!snapshot || questionHandle.isOpen) return;
    trackEvent("tool.used", { tool: "format-regex", action: "run" });
    markSeen();
    run(snapshot);
  }

  function enableFreeSpacing(snapshot: Snapshot): void {
    // The question may have stood open while the pattern, or whether it can be edited, changed.
    if (!canEditRegex || !isUnchanged(snapshot)) return;
    const { flavor, flags } = snapshot.data;
    run(snapshot, normalizeFlags(flavor, flags, "x"));
  }

  // The listener is registered once per mount, while start closes over the values of one render.
  // The ref lets the listener call the newest start.
  const latestStart = useRef(start);
  useEffect(() => {
    latestStart.current = start;
  });
  useEffect(() => {
    const listener = () => latestStart.current();
    appEvents.on("regex:format", listener);
    return () => {
      appEvents.off("regex:format", listener);
    };
  }, []);

  return (
    <AlertDialogRoot handle={questionHandle}>
      {({ payload }) =>
        payload && (
          <PortalConfirmDialogPopup
            title={t("Enable free-spacing mode?")}
            confirmText={t("Enable and format")}
            closeOnConfirm
            onConfirmClick={() => enableFreeSpacing(payload)}
          >
            {t(
              "Formatting this pattern requires free-spacing mode (x). Enabling it can change how spaces and # behave.",
            )}
          </PortalConfirmDialogPopup>
        )
      }
    </AlertDialogRoot>
  );
}
