import "../ui/styles/index.css";
import { FileText, ListTree } from "lucide-react";
import { createBrowserRouter, Outlet, RouterProvider } from "react-router";
import {
  createInitialViewState,
  type DetailsSection,
  type RouteHandle,
  useActiveRegex,
} from "../store/index.ts";
import { NavLink, pageIcons, Section } from "../ui/index.ts";
import { sectionContents } from "./details/section-contents.ts";
import {
  DetailsPanel,
  NavigationPanel,
  PageLayout,
  PanelControls,
  PanelLayoutProvider,
  ResizableColumn,
  ResizablePanel,
} from "./index.ts";
import { missingFeatures } from "./missing-features.ts";
import { drawPage } from "./page-around.fixture.tsx";

interface FramePageOptions {
  /** The sections that stand open from the start, of the three that the page has. */
  visibleSections?: DetailsSection[];
  fullscreenLayerOpen?: boolean;
}

/** A panel that breaks over one pattern. */
function Output() {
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
    </>
  );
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
    </NavigationPanel>
  );
}

/** A section that breaks over one pattern. */
function Explanation() {
  const regex = useActiveRegex()?.regex;
  if (regex === "(") throw new Error("This pattern has no end");
  return <p>{`Explained: ${regex}`}</p>;
}

function QuickReference() {
  return <p>Tokens</p>;
}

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
export function openFramePage({
  visibleSections = ["explanation", "match-info", "quickref"],
  fullscreenLayerOpen = false,
}: FramePageOptions = {}) {
  Object.assign(window, {
    desktopRuntime: { bootstrap: { update: { status: "idle" } }, onUpdate: () => () => {} },
    desktopEditor: { setPanels: (panels: unknown) => Object.assign(window, { panels }) },
  });
  document.getElementById("root")!.style.height = "100vh";
  missingFeatures.clear();
  Object.assign(sectionContents, {
    explanation: { icon: ListTree, title: "Explanation", Body: Explanation },
    quickref: {
      icon: FileText,
      title: "Quick Reference",
      Body: QuickReference,
      selectProgress: () => 40,
    },
  });
  const router = createBrowserRouter([
    {
      element: (
        <PanelLayoutProvider fullscreenLayerOpen={fullscreenLayerOpen}>
          <PanelControls />
          <PageLayout sidebar={<Navigation />}>
            <Outlet />
          </PageLayout>
        </PanelLayoutProvider>
      ),
      children: [
        { path: "library", element: <main>Library</main>, handle: { routeId: "library" } },
        { path: "*", element: <Editor />, handle: editorHandle },
      ],
    },
  ]);
  const view = createInitialViewState();
  return drawPage(<RouterProvider router={router} />, () => ({
    view: { ...view, rightSidebar: { ...view.rightSidebar, visibleSections } },
  }));
}
