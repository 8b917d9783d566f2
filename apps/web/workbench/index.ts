export { detailsSections } from "./details-sections.ts";
export { EditorPageLayout } from "./editor-page-layout.tsx";
export { loadEditorRoute, shouldRevalidateEditorRoute } from "./load-editor-route.ts";
export { RegexEditor } from "./regex-editor.tsx";
