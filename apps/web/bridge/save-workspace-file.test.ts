/*
 * Follows a save to a file from the bridge to the shell and back into the store and the address.
 * The shell here keeps every save open until the test answers it, which leaves room to act while
 * the dialog would be showing. The tests cover a cancelled save, a written one, one that leaves a
 * permalink and one that is overtaken by another workspace.
 */
import { type DesktopFileSave, EMPTY_TEXTS, toSavedTexts } from "@sievelab/schemas";
import { expect, test } from "vitest";
import { regexStringChanged, selectWorkspaceDirty } from "../store/index.ts";
import { openTestPage } from "./test-page.fixture.ts";

/** A page whose shell holds each save until the test answers it. */
function openPage() {
  const saves: DesktopFileSave[] = [];
  // Each save puts its own resolver here, so an answer goes to the latest one.
  let answer: (wasWritten: boolean) => void = () => {};
  const page = openTestPage({
    saveWorkspaceFile(save) {
      saves.push(save);
      return new Promise((resolve) => {
        answer = resolve;
      });
    },
  });
  // The wrapper reads the variable when called; handing out `answer` itself would fix the empty
  // function of the start.
  return { ...page, saves, answer: (wasWritten: boolean) => answer(wasWritten) };
}

test("a saved workspace is clean and the file's, a cancelled one as before", async () => {
  const { store, bridge, saves, answer } = openPage();
  store.dispatch(regexStringChanged("a"));
  const cancelled = bridge.saveFile(false);
  // The first save is still open, so this one gives false without reaching the shell, and `saves`
  // ends up with two entries, not three.
  expect(await bridge.saveFile(false)).toBe(false);
  answer(false);
  expect(await cancelled).toBe(false);
  expect(selectWorkspaceDirty(store.getState())).toBe(true);

  const save = bridge.saveFile(true);
  // `saveFile` reaches the shell before its first await, so the resolver is already in place here.
  answer(true);
  expect(await save).toBe(true);
  expect(selectWorkspaceDirty(store.getState())).toBe(false);
  expect(store.getState().workspace.saveDestination).toBe("file");
  expect(saves).toMatchObject([
    { saveAs: false },
    {
      saveAs: true,
      workspace: { regex: "a", persistedEditorMode: "match" },
      draft: { isDirty: true, destination: null },
      saved: { isDirty: false, destination: "file" },
    },
  ]);
});

test("a file takes the place of a permalink, also in the address", async () => {
  const { router, bridge, loadWorkspace, saves, answer } = openPage();
  await router.navigate("/r/abc123/4/substitution");
  // Loaded after the navigation, since the helper takes the workspace's place from the router's
  // address.
  loadWorkspace({
    kind: "saved",
    fallbackFlavor: "pcre2",
    data: {
      permalinkFragment: "abc123",
      version: 4,
      isLibraryEntry: false,
      title: "Dates",
      preferredEditorMode: "substitution",
      ...toSavedTexts({
        ...EMPTY_TEXTS,
        regex: "a",
        flags: "g",
        delimiter: "/",
        flavor: "pcre2",
      }),
      testStrings: [],
      unitTests: [],
    },
  });
  const save = bridge.saveFile(false);
  answer(true);
  await save;
  expect(saves[0]).toMatchObject({
    draft: { workspaceTitle: "Dates", destination: "cloud" },
    saved: { url: "http://view-2.localhost/substitution", destination: "file" },
  });
  expect(saves[0]!.saved).not.toHaveProperty("workspaceTitle");
  expect(router.state.location.pathname).toBe("/substitution");
  // Null if the store and the address named different workspaces, so this shows that both have
  // moved to the file.
  expect(bridge.currentWorkspace).toMatchObject({ saveDestination: "file" });
});

test("a workspace that was opened during the save stays as it is", async () => {
  const { store, bridge, loadWorkspace, answer } = openPage();
  store.dispatch(regexStringChanged("a"));
  const save = bridge.saveFile(false);
  // This gives the store another `routeLoadId`. The file is written all the same, hence true, but
  // the store is not told of the save.
  loadWorkspace();
  answer(true);
  expect(await save).toBe(true);
  expect(store.getState().workspace.saveDestination).toBeNull();
});
