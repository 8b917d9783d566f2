/*
 * Holds the small pages that the browser tests of the tabs open. Each exported function draws one
 * component through `drawPage`: test strings tied to a real store, a strip with a pinned tab that
 * keeps its order in local state, or a lone status icon. What the user does in the tabs comes back
 * through callbacks, changes that state and draws the tabs anew.
 */
import "../../ui/styles/index.css";
import { Plus } from "lucide-react";
import { useState } from "react";
import {
  additionalTestStringAdded,
  createRegexEditorState,
  createTestString,
  testStringDisabledChanged,
  testStringRemoved,
  testStringRenamed,
  testStringSelected,
  testStringsReordered,
  useAppDispatch,
  useAppSelector,
} from "../../store/index.ts";
import { IconButton } from "../../ui/index.ts";
import { drawPage } from "../page-around.fixture.tsx";
import { type RunStatus, RunStatusIcon, TabStrip, TestStringTabs } from "./index.ts";

/**
 * Given out by place, not by key: a tab that moves from third to second turns from "error" to
 * "negative". From the sixth on all are "idle".
 */
const statuses: RunStatus[] = ["success", "negative", "error", "queued", "idle"];

/**
 * Without `editing` the tabs can only be read, so `readOnly` leaves the whole object out.
 * `onLoadFiles` is not given, hence no menu here offers to load files.
 */
function TestStrings({ readOnly }: { readOnly: boolean }) {
  const dispatch = useAppDispatch();
  const { testStrings, selectedTestStringKey } = useAppSelector(({ regexEditor }) => regexEditor);
  return (
    <TestStringTabs
      testStrings={testStrings}
      selectedKey={selectedTestStringKey}
      getStatus={(key) =>
        statuses[testStrings.findIndex((testString) => testString.key === key)] ?? "idle"
      }
      onSelect={(key) => dispatch(testStringSelected(key))}
      onFind={() => document.querySelector<HTMLElement>("textarea")?.focus()}
      actions={
        <IconButton
          variant="ghost"
          icon={Plus}
          tooltip="Add test string"
          onClick={() => dispatch(additionalTestStringAdded())}
        />
      }
      editing={
        readOnly
          ? undefined
          : {
              canEdit: true,
              onReorder: (keys) => dispatch(testStringsReordered(keys)),
              onRenameTab: (key, name) => dispatch(testStringRenamed({ testStringKey: key, name })),
              onDelete: (key) => dispatch(testStringRemoved(key)),
              onDisabledChange: (key, disabled) =>
                dispatch(testStringDisabledChanged({ testStringKey: key, disabled })),
            }
      }
    >
      <textarea aria-label="Text" defaultValue="unsaved" />
    </TestStringTabs>
  );
}

/** Shows test strings of which the first two have names of their own, and the last one no text. */
export async function openTestStrings(count: number, readOnly = false) {
  // A count of 3 gives the texts "text 0", "text 1" and none, with the names "gateway.log", "Quiet
  // night" and null. The null makes the tab show its default name, "Input 3".
  const testStrings = Array.from({ length: count }, (_, index) => ({
    ...createTestString(index === count - 1 ? "" : `text ${index}`),
    name: ["gateway.log", "Quiet night"][index] ?? null,
  }));
  const { store } = await drawPage({
    element: <TestStrings readOnly={readOnly} />,
    change: () => ({ regexEditor: createRegexEditorState({ testStrings }) }),
  });
  // The tests read settings from this store after they have clicked.
  return store;
}

function PinnedTabs() {
  // Holds the movable keys alone. `onReorder` reports just those, so its result can be stored as
  // it is, and "a" is put in front at each drawing.
  const [keys, setKeys] = useState(["b", "c", "d"]);
  const [selectedKey, setSelectedKey] = useState("a");
  return (
    <TabStrip
      label="Layers"
      variant="header"
      items={["a", ...keys].map((key) => ({
        key,
        name: `Layer ${key}`,
        customName: null,
        status: "idle",
        isPinned: key === "a",
      }))}
      selectedKey={selectedKey}
      onSelect={setSelectedKey}
      canEdit
      onReorder={setKeys}
      onDeleteRequest={({ key }) => setKeys(keys.filter((other) => other !== key))}
    />
  );
}

/** Shows a strip whose first tab is pinned. */
export function openPinnedTabs() {
  return drawPage({ element: <PinnedTabs /> });
}

function ChangingStatus() {
  const [status, setStatus] = useState<RunStatus>("negative");
  // Puts React's setter within reach of code outside the component. The setter stays the same from
  // one drawing to the next, so doing this each time changes nothing.
  Object.assign(window, { setStatus });
  return <RunStatusIcon status={status} />;
}

/** Shows one status, which `window.setStatus` changes. */
export function openRunStatus() {
  return drawPage({ element: <ChangingStatus /> });
}
