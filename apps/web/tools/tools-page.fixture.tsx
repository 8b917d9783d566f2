/*
 * Draws a page with the flavour menu, the conversion offers and two tool dialogs, and gives tests
 * a small object to drive it. openToolsPage fills the store, parses the starting pattern and
 * returns only when somebody listens for flavour switches, so a test's first switch is not missed.
 */
import { parseRegex } from "@sievelab/regex-parser";
import type { EditorMode } from "@sievelab/shared";
import { useContext } from "react";
import { FlavorConversionContext } from "../connections/index.ts";
import { RegexFlavorMenu } from "../editor/pattern/index.ts";
import { getRegexParserOptions } from "../engines/index.ts";
import { drawPage } from "../frame/page-around.fixture.tsx";
import { appEvents } from "../page/index.ts";
import {
  createRegexEditorState,
  createTestString,
  type RegexEditorState,
  regexFlagsChanged,
  regexFlavorChanged,
  regexParsed,
  type Settings,
  toRegexParseSummary,
} from "../store/index.ts";
import { Button } from "../ui/index.ts";
import { codeGeneratorTool, converterTool, FlavorConversionProvider } from "./index.ts";

interface ToolsPageOptions
  extends Partial<Pick<RegexEditorState, "regex" | "flags" | "flavor" | "substString">> {
  texts?: string[];
  editorMode?: EditorMode;
  settings?: Partial<Settings>;
}

/**
 * Plays a panel that repeats the offer; it draws nothing while there is none, so tests can tell
 * from the button whether an offer stands.
 */
function RepeatedOffer() {
  const offer = useContext(FlavorConversionContext);
  return offer && <Button text="Repeated offer" onClick={offer.onConvert} />;
}

/** Opens what the tools add to an editor, with a menu that switches the flavour. */
export async function openToolsPage({
  texts = [],
  editorMode = "match",
  settings = {},
  ...pattern
}: ToolsPageOptions) {
  const element = (
    <FlavorConversionProvider>
      <RegexFlavorMenu trigger={<Button text="Flavor" />} />
      <RepeatedOffer />
      {converterTool.dialog}
      {codeGeneratorTool.dialog}
    </FlavorConversionProvider>
  );
  const { store } = await drawPage({
    element,
    handle: { editorMode, editorRegexSource: "regex-editor" },
    // The pattern's fields come last, so those given win over the defaults and those left out keep
    // them.
    change: (state) => ({
      settings: { ...state.settings, ...settings },
      regexEditor: {
        ...createRegexEditorState({ testStrings: texts.map(createTestString) }),
        ...pattern,
      },
    }),
  });
  const { regex, ...config } = store.getState().regexEditor;
  const parserOptions = getRegexParserOptions(config);
  store.dispatch(regexParsed(toRegexParseSummary(parseRegex(regex, parserOptions), parserOptions)));
  // What offers conversions comes after the first view, and knows of no switch before that.
  while (!appEvents.emit("regex:flavorSwitched")) {
    // emit returns false as long as nobody listens, so this tries again every 10 ms.
    await new Promise((resolve) => setTimeout(resolve, 10));
  }
  return {
    openConverter: converterTool.open,
    openCodeGenerator: codeGeneratorTool.open,
    setFlags: (flags: string) => store.dispatch(regexFlagsChanged(flags)),
    /** As a workspace does that is loaded. */
    setFlavor: (flavor: RegexEditorState["flavor"]) => store.dispatch(regexFlavorChanged(flavor)),
    // Reads the store anew on each call and picks plain values, which can be passed out of the
    // browser page.
    read() {
      const { regex, flags, flavor, substString } = store.getState().regexEditor;
      return { regex, flags, flavor, substString };
    },
  };
}
