// The least that the shell expects of its pages: a tab strip, and tabs that hold one text.
const runtime = window.desktopRuntime;

function startShellPage() {
  const strip = document.createElement("header");
  document.body.append(strip);
  runtime.onTabModel(({ tabs, activeId }) => {
    strip.replaceChildren(
      ...tabs.map(({ id, customName }, index) => {
        const button = document.createElement("button");
        // Only a null or undefined name falls back to the position, so the first unnamed tab reads
        // "Tab 1"; the number changes when tabs before it come or go.
        button.textContent = customName ?? `Tab ${index + 1}`;
        button.ariaPressed = String(id === activeId);
        button.onclick = () => runtime.selectWorkspace(id);
        return button;
      }),
    );
  });
  runtime.publishPreferences({ theme: "light" }, "/");
  // The shell page holds no draft, so it answers each request with null and the request's own id.
  runtime.onCheckpoint((requestId) => runtime.checkpoint(null, requestId));
  runtime.startWorkspaces().then(() => runtime.setShellLayout(40, "workspace"));
}

async function startTabPage() {
  const { tab } = await runtime.takeWorkspace();
  const text = document.createElement("textarea");
  // A tab without a workspace starts with an empty text.
  text.value = tab.workspace?.regex ?? "";
  document.body.append(text);
  // Built anew at each call, so a draft carries the text and address of that moment.
  const createDraft = () => ({
    url: location.href,
    pageId: "regex",
    workspaceId: "page:1",
    isDirty: true,
    destination: null,
    workspace: {
      regex: text.value,
      flags: "gm",
      delimiter: "/",
      flavor: "pcre2",
      substString: "",
      extractionString: "",
      testStrings: [{ key: "t1", name: null, value: null, disabled: false }],
      selectedTestStringKey: "t1",
      persistedEditorMode: "match",
      unitTests: [],
      pipeline: { initialInput: "", layers: [], selectedLayerKey: null },
    },
  });
  let timer;
  text.oninput = () => {
    // Each input restarts the wait: only 500 ms without typing sends a draft, with null since
    // nobody asked for it.
    clearTimeout(timer);
    timer = setTimeout(() => runtime.checkpoint(createDraft(), null), 500);
  };
  // A request is answered at once with the current text, even while the timer is still waiting.
  runtime.onCheckpoint((requestId) => runtime.checkpoint(createDraft(), requestId));
  runtime.workspaceStarted(true);
}

if (runtime.bootstrap.role === "shell") startShellPage();
else startTabPage();
