import { parseRegex } from "@sievelab/regex-parser";
import { pickEditorTexts } from "@sievelab/schemas";
import type { EditorMode } from "@sievelab/shared";
import { useEffect } from "react";
import { type FlavorConversionOffer, settingsDialogHandle } from "../../../connections/index.ts";
import { getRegexParserOptions } from "../../../engines/index.ts";
import { appEvents, showToast, toastManager } from "../../../page/index.ts";
import {
  type AppStore,
  type ConvertedTexts,
  getFlushedState,
  hasSameReplacements,
  isSameRegex,
  type RegexEditorState,
  settingsUpdated,
  textsConverted,
  useAppStore,
  watchState,
} from "../../../store/index.ts";
import { toConvertedTexts, toConverterSource } from "../converter-source.ts";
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
  useEffect(
    () => offerConversions(store, { editorMode, onOfferChange }),
    [store, editorMode, onOfferChange],
  );
  return null;
}

/** The editor as its pattern was written, and as it is under the flavour that the user has switched to. */
interface FlavorSwitch {
  source: RegexEditorState;
  target: RegexEditorState;
}

const isUnchanged = (a: RegexEditorState, b: RegexEditorState) =>
  a.routeLoadId === b.routeLoadId && isSameRegex(a, b) && hasSameReplacements(a, b);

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
  { editorMode, onOfferChange }: FlavorConversionOffersProps,
): () => void {
  let present = store.getState().regexEditor;
  let offered: FlavorSwitch | null = null;
  /** The switch whose conversion is under way. */
  let converting: FlavorSwitch | null = null;
  let isWriting = false;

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
    offered = null;
    converting = null;
    onOfferChange(null);
  }

  function write(texts: ConvertedTexts) {
    isWriting = true;
    try {
      store.dispatch(textsConverted(texts));
    } finally {
      isWriting = false;
    }
  }

  function follow(next: RegexEditorState) {
    const before = present;
    present = next;
    if (isWriting || isUnchanged(before, next)) return;
    endOffer();
    closeNotice();
  }

  async function convert(made: FlavorSwitch) {
    // What was typed last reaches the store only now, and may be the end of the offer.
    getFlushedState(store);
    if (offered !== made || converting) return;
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
      write(toConvertedTexts(result.pattern, made.source, converter));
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
    if (isUnchanged(present, converted)) {
      write({ ...pickEditorTexts(made.target), written: made.target.written });
    }
  }

  function offer() {
    const target = present;
    const source = { ...target, ...target.written };
    if (!target.regex || source.flavor === target.flavor) return;
    const made = { source, target };
    offered = made;
    const onConvert = () => void convert(made);
    const { patternError } = parseRegex(source.regex, getRegexParserOptions(source));
    if (!patternError) {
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
