import "../ui/styles/index.css";
import { Dialog } from "@base-ui/react/dialog";
import { routeIdSchema } from "@sievelab/schemas";
import { FileText, ListTree, TableProperties } from "lucide-react";
import { Outlet } from "react-router";
import { MatchInformation } from "../match-information/index.ts";
import { shortcuts } from "../shortcuts/index.ts";
import {
  createInitialViewState,
  type DetailsSection,
  type RouteHandle,
  useActiveRegex,
} from "../store/index.ts";
import { DialogPopup, NavLink, pageIcons, Section } from "../ui/index.ts";
import {
  createDialogTool,
  DetailsPanel,
  type DetailsSectionContents,
  NavigationPanel,
  OfferedPagesContext,
  PageLayout,
  PanelControls,
  PanelLayoutProvider,
  ResizableColumn,
  ResizablePanel,
  ToolEntry,
  ToolHost,
} from "./index.ts";
import { drawPage } from "./page-around.fixture.tsx";

interface FramePageOptions {
  /** The sections that stand open from the start, of the three that the page has. */
  visibleSections?: DetailsSection[];
  fullscreenLayerOpen?: boolean;
}

/** A panel that breaks over one pattern. */
function Output() {
  // Throws for "[" and for no other pattern, while `Explanation` throws for "(". So a test can
  // break either one while the other goes on rendering.
  if (useActiveRegex()?.regex === "[") throw new Error("This pattern has no end");
  return "Output";
}

function Editor() {
  return (
    <>
      <main>
        <ResizableColumn
          sizeKey="editor"
          fitFirstPanel
          panels={[
            { key: "regex", label: "Regular Expression" },
            { key: "input", label: "Test Strings" },
            { key: "output", label: "Output" },
          ]}
        >
          <ResizablePanel panelKey="regex">
            <div style={{ height: 90 }}>Regular Expression</div>
          </ResizablePanel>
          <ResizablePanel panelKey="input">
            <textarea aria-label="Test Strings" />
          </ResizablePanel>
          <ResizablePanel panelKey="output">
            <Output />
          </ResizablePanel>
        </ResizableColumn>
      </main>
      <DetailsPanel />
      {tools.map((tool) => (
        <ToolHost key={tool.label} tool={tool} />
      ))}
    </>
  );
}

/** A dialog that a tool opens, and a tool that a new editor lacks the pattern for. */
const tools = [
  createDialogTool({
    capability: "regex-diagram",
    icon: ListTree,
    label: "Diagram",
    keys: { shortcut: shortcuts.showDebugger, description: "Open Diagram" },
    newFeature: "regex-diagram",
    handle: Dialog.createHandle<{ subject: string }>(),
    // Runs when the popup is loaded, not when the array is built, and `DiagramPopup` is a hoisted
    // function, so it may stand further down.
    loadPopup: async () => DiagramPopup,
    popupProps: { subject: "the pattern" },
  }),
  createDialogTool({
    capability: "format-regex",
    icon: ListTree,
    label: "Format",
    keys: { shortcut: shortcuts.formatRegex, description: "Open Format" },
    newFeature: "pro-format-regex",
    handle: Dialog.createHandle<{ subject: string }>(),
    // This tool has no `popupProps`, unlike the one above. The test that presses its keys waits
    // for the notice that asks for a regular expression.
    loadPopup: async () => DiagramPopup,
  }),
];

function DiagramPopup({ subject }: { subject: string }) {
  return <DialogPopup aria-label="Diagram">{`Diagram of ${subject}`}</DialogPopup>;
}

function Navigation() {
  return (
    <NavigationPanel>
      <Section header="Editor">
        <NavLink to="/" icon={<pageIcons.match />}>
          Match
        </NavLink>
        <NavLink to="/substitution" icon={<pageIcons.substitution />}>
          Substitution
        </NavLink>
      </Section>
      <Section header="Regex Tools">
        {tools.map((tool) => (
          <ToolEntry key={tool.label} tool={tool} />
        ))}
      </Section>
    </NavigationPanel>
  );
}

/** A section that breaks over one pattern. */
function Explanation() {
  // The pattern is part of the text, so a test can tell from "Explained: ()" that the section has
  // rendered anew with the pattern just written.
  const regex = useActiveRegex()?.regex;
  if (regex === "(") throw new Error("This pattern has no end");
  return <p>{`Explained: ${regex}`}</p>;
}

/**
 * Contents for three section keys; `useShownSections` drops the sections of a page that have no
 * entry here.
 */
const sectionContents: DetailsSectionContents = {
  explanation: { icon: ListTree, title: "Explanation", Body: Explanation },
  "match-info": { icon: TableProperties, title: "Match Information", Body: MatchInformation },
  quickref: {
    icon: FileText,
    title: "Quick Reference",
    Body: () => <p>Tokens</p>,
    // A constant progress: the rail shows a ring on this button and describes it as "40%" without
    // a job having to run.
    selectProgress: () => 40,
  },
};

const editorHandle: RouteHandle = {
  routeId: "regex",
  rightSidebar: "editor",
  editorMode: "match",
  editorRegexSource: "regex-editor",
};

/**
 * Shows a page of the editor in its frame, with three sections of details, and one without any. What
 * the window is told of the panels is in `window.panels`.
 */
export async function openFramePage({
  visibleSections = ["explanation", "match-info", "quickref"],
  fullscreenLayerOpen = false,
}: FramePageOptions = {}) {
  // This has to precede the drawing, so that the first report of the panels is caught too. Each
  // later report replaces the one before, and `onUpdate` returns an empty function as its
  // unsubscriber.
  Object.assign(window, {
    desktopRuntime: { bootstrap: { update: { status: "idle" } }, onUpdate: () => () => {} },
    desktopEditor: { setPanels: (panels: unknown) => Object.assign(window, { panels }) },
  });
  // Ties the height of the frame to the window, from which the tests derive the heights of the
  // panels.
  document.getElementById("root")!.style.height = "100vh";
  // All route ids count as offered. The frame is the parent route and draws its child in `Outlet`,
  // so it stays mounted while a test moves between the pages.
  const frame = (
    <OfferedPagesContext value={new Set(routeIdSchema.options)}>
      <PanelLayoutProvider
        sectionContents={sectionContents}
        fullscreenLayerOpen={fullscreenLayerOpen}
      >
        <PanelControls />
        <PageLayout sidebar={<Navigation />}>
          <Outlet />
        </PageLayout>
      </PanelLayoutProvider>
    </OfferedPagesContext>
  );
  // The wildcard takes "/" and "/substitution" alike, so both links of the navigation lead to the
  // editor. The library has no `DetailsPanel` and its handle names no right sidebar.
  const children = [
    { path: "library", element: <main>Library</main>, handle: { routeId: "library" } },
    { path: "*", element: <Editor />, handle: editorHandle },
  ];
  const view = createInitialViewState();
  const { store } = await drawPage({
    routes: [{ element: frame, children }],
    // Replaces the visible sections alone; the rest of the view, such as widths and order, keeps
    // its initial values.
    change: () => ({ view: { ...view, rightSidebar: { ...view.rightSidebar, visibleSections } } }),
  });
  return store;
}
