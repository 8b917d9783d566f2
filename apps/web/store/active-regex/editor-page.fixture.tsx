import { parseRegex } from "@sievelab/regex-parser";
import { useEffect } from "react";
import { drawPage } from "../../frame/page-around.fixture.tsx";
import { useEditorCapability } from "../routes/editor-capabilities.ts";
import type { RouteHandle } from "../routes/route-handles.ts";
import { useAppSelector } from "../store-hooks.ts";
import { useActiveRegexEditor } from "./use-active-regex.ts";
import { useRegexInput } from "./use-input-parsers.ts";

function useEditor() {
  return {
    editor: useActiveRegexEditor(),
    input: useRegexInput(useAppSelector((state) => state.regexEditor)),
    formatter: useEditorCapability("format-regex"),
  };
}

/** What the hooks give the component; null while it is not in the page. */
let shown: ReturnType<typeof useEditor> | null = null;

function Editor() {
  const editor = useEditor();
  // After the effects of the hooks, and so once they are at work or have ended.
  useEffect(() => {
    shown = editor;
    return () => {
      shown = null;
    };
  });
  return null;
}

/** Opens an editor route; `leave` goes on to one without a pattern. */
export async function openEditorPage() {
  const handle: RouteHandle = { editorMode: "match", editorRegexSource: "regex-editor" };
  const { store, router } = await drawPage({
    routes: [
      { path: "/", handle, Component: Editor },
      { path: "/elsewhere", element: null },
    ],
  });
  while (!shown) await nextFrame();
  const { editor, input } = shown;
  return {
    editor,
    read() {
      const { regex, substString, parserState } = store.getState().regexEditor;
      return { regex, substString, hasParsed: parserState.hasParsed };
    },
    type: (regex: string) =>
      input.onChange(parseRegex(regex, input.parserOptions), input.parserOptions),
    async formatterIsReady() {
      while (shown?.formatter.status !== "available") await nextFrame();
    },
    async leave() {
      await router.navigate("/elsewhere");
      while (shown) await nextFrame();
    },
  };
}

function nextFrame(): Promise<number> {
  return new Promise(requestAnimationFrame);
}
