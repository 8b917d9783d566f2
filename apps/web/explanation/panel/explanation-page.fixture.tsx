/*
 * Draws the explanation with its copy button on a page for browser tests to drive. The handle that
 * it returns changes the panel through the store and the app's events, and reads back the
 * highlight that was last sent to the pattern.
 */
import type { TokenHighlight } from "@sievelab/regex-parser";
import { getDefaultRegexConfig } from "../../engines/index.ts";
import { drawPage } from "../../frame/page-around.fixture.tsx";
import { appEvents } from "../../page/index.ts";
import {
  createRegexEditorState,
  regexStringChanged,
  selectedRegexTokenChanged,
  useActiveRegex,
} from "../../store/index.ts";
import { CopyExplanationButton, RegexExplanation } from "../index.ts";

/**
 * The last button gives the Tab key somewhere to land once it leaves the tree.
 */
function Page() {
  return (
    <div style={{ display: "flex", flexDirection: "column", width: 420, height: "100vh" }}>
      <CopyExplanationButton />
      <RegexExplanation data={useActiveRegex()} flavorName="PCRE2" />
      <button type="button">After it</button>
    </div>
  );
}

/** Shows the explanation of a pattern, and tells what it lights up in the pattern. */
export async function openExplanationPage(regex: string) {
  const configuration = getDefaultRegexConfig("pcre2");
  const { store } = await drawPage({
    element: <Page />,
    change: () => ({ regexEditor: createRegexEditorState({ regex, configuration }) }),
  });
  let marker: TokenHighlight | null = null;
  appEvents.on("REGEX_TREEVIEW_LABEL_HOVER", (_event, next) => {
    marker = next;
  });
  return {
    // Cut from the pattern with which the page was opened, so after changePattern the offsets may
    // no longer fit this text.
    getLitText: () => marker?.primary && regex.slice(marker.primary.start, marker.primary.end),
    hoverPattern: (start: number, end: number) =>
      appEvents.emit("patternToken:hover", { start, end }),
    changePattern: (changed: string) => void store.dispatch(regexStringChanged(changed)),
    select(tokenId: number) {
      const regexSource = { kind: "regex-editor", routeLoadId: 0 } as const;
      store.dispatch(selectedRegexTokenChanged({ regexSource, tokenId }));
    },
  };
}
