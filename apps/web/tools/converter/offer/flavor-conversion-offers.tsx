import type { EditorMode } from "@sievelab/shared";
import { useEffect } from "react";
import { type FlavorConversionOffer, settingsDialogHandle } from "../../../connections/index.ts";
import { appEvents, showToast, toastManager } from "../../../page/index.ts";
import {
  type ActiveRegexEditor,
  type AppStore,
  getFlushedState,
  isSameRegex,
  type RegexEditorState,
  settingsUpdated,
  useActiveRegexEditor,
  useAppStore,
  watchState,
} from "../../../store/index.ts";
import { getReplacement, toConverterSource, toEditorInput } from "../converter-source.ts";
import { converterDialogHandle } from "../converter-tool.ts";
import { loadRegexConverter } from "../load-regex-converter.ts";
import { type ConversionState, describeConversion } from "./conversion-notice.tsx";

interface FlavorConversionOffersProps {
  editorMode: EditorMode;
  /** Hears of an offer that panels may repeat, and when there is none any more. Must be stable. */
  onOfferChange: (offer: FlavorConversionOffer | null) => void;
}

/** Makes the offers for as long as it is in the page. */
export function FlavorConversionOffers({ editorMode, onOfferChange }: FlavorConversionOffersProps) {
  const store = useAppStore();
  const { update } = useActiveRegexEditor();
  useEffect(
    () => offerConversions(store, update, { editorMode, onOfferChange }),
    [store, update, editorMode, onOfferChange],
  );
  return null;
}

/** A switch of flavour, after which the pattern still stands as it was. */
interface FlavorSwitch {
  source: RegexEditorState;
  target: RegexEditorState;
}

/** Each notice takes the place of the one before. */
const NOTICE_ID = "flavor-conversion";

/** How long a notice stays, in milliseconds. */
const NOTICE_TIME = 6000;

/**
 * Offers to convert the pattern after each switch of flavour that the user makes, or converts it at once
 * when the settings say so. Gives the function that ends this.
 */
function offerConversions(
  store: AppStore,
  update: ActiveRegexEditor["update"],
  { editorMode, onOfferChange }: FlavorConversionOffersProps,
): () => void {
  let present = store.getState().regexEditor;
  /** The last change of the pattern that the user made. */
  let latest: FlavorSwitch | null = null;
  /** The switch whose conversion is under way. */
  let converting: FlavorSwitch | null = null;
  let isWriting = false;

  const isUnchanged = (a: RegexEditorState, b: RegexEditorState) =>
    a.routeLoadId === b.routeLoadId &&
    isSameRegex(a, b) &&
    getReplacement(a, editorMode) === getReplacement(b, editorMode);

  const closeNotice = () => toastManager.close(NOTICE_ID);

  function show({ source, target }: FlavorSwitch, state: ConversionState) {
    const flavors = { source: source.flavor, target: target.flavor };
    const { message, ...options } = describeConversion(state, flavors);
    showToast(message, {
      ...options,
      id: NOTICE_ID,
      timeout: state.status === "running" ? 0 : NOTICE_TIME,
      onClose() {
        converting = null;
      },
    });
  }

  function endOffer() {
    latest = null;
    converting = null;
    onOfferChange(null);
  }

  function write(edit: Parameters<typeof update>[0]) {
    isWriting = true;
    try {
      update(edit);
    } finally {
      isWriting = false;
    }
  }

  function follow(target: RegexEditorState) {
    const source = present;
    present = target;
    if (isWriting || isUnchanged(source, target)) return;
    // What comes back as it left is written for its flavour, and would lose its flags again.
    const isBack = latest !== null && isUnchanged(latest.source, target);
    endOffer();
    closeNotice();
    latest = isBack ? null : { source, target };
  }

  async function convert(made: FlavorSwitch) {
    // What was typed last reaches the store only now, and may be the end of the offer.
    getFlushedState(store);
    if (latest !== made || converting) return;
    converting = made;
    show(made, { status: "running" });
    try {
      const converter = await loadRegexConverter();
      const { settings } = getFlushedState(store);
      if (converting !== made) return;
      const source = toConverterSource(made.source, editorMode);
      const targetFlavor = made.target.flavor;
      const mode = settings.regexConversionMode;
      const result = converter.convertRegex({ ...source, mode }, targetFlavor);
      write(toEditorInput(result.pattern, made.source, converter));
      endOffer();
      const converted = present;
      show(made, {
        status: "converted",
        result,
        onUndo: isUnchanged(made.target, converted) ? undefined : () => undo(made, converted),
        onOpenConverter() {
          closeNotice();
          const { testStrings } = getFlushedState(store).regexEditor;
          const editor = { ...made.source, testStrings };
          converterDialogHandle.openWithPayload({ editor, targetFlavor });
        },
      });
    } catch (error) {
      console.error("Unable to convert the pattern", error);
      if (converting !== made) return;
      converting = null;
      show(made, { status: "failed", onConvert: () => convert(made) });
    }
  }

  /** Takes back the conversion, not the switch; after further changes there is nothing to take back. */
  function undo(made: FlavorSwitch, converted: RegexEditorState) {
    getFlushedState(store);
    closeNotice();
    if (!isUnchanged(present, converted)) return;
    const { regex, flags, delimiter, substString, extractionString } = made.target;
    const replacements = { substitution: substString, extraction: extractionString };
    write({ regex, flags, delimiter, ...replacements });
    latest = made;
  }

  function offer() {
    if (!latest?.target.regex) return;
    const made = latest;
    const { source, target } = made;
    const onConvert = () => void convert(made);
    const { hasParsed, result } = source.parserState;
    if (hasParsed && !result?.patternError) {
      onOfferChange({ sourceFlavor: source.flavor, targetFlavor: target.flavor, onConvert });
    }
    const choose = (regexFlavorConversion: "auto" | "never") =>
      store.dispatch(settingsUpdated({ regexFlavorConversion }));
    const { regexFlavorConversion } = store.getState().settings;
    if (regexFlavorConversion === "auto") onConvert();
    if (regexFlavorConversion !== "ask") return;
    show(made, {
      status: "offered",
      onConvert,
      onAlways() {
        choose("auto");
        onConvert();
      },
      onNever() {
        choose("never");
        closeNotice();
      },
      onOpenSettings() {
        closeNotice();
        settingsDialogHandle.openWithPayload("regexFlavorConversion");
      },
    });
  }

  const unsubscribe = watchState(store, ({ regexEditor }) => regexEditor, follow);
  appEvents.on("regex:flavorSwitched", offer);
  return () => {
    unsubscribe();
    appEvents.off("regex:flavorSwitched", offer);
    endOffer();
    closeNotice();
  };
}
