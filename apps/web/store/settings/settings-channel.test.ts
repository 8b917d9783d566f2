/*
 * Joins the stores of a shell page and an editor page through an in-memory shell, and follows a
 * change on its round trip. The editor's action is held in a queue until `deliver` hands it to the
 * owner's store, whose new settings are then published back to the editor. Publication waits until
 * the stored copy has been read, whichever of the two happens first.
 */
import { configureStore } from "@reduxjs/toolkit";
import { expect, test } from "vitest";
import { appReducer } from "../root-state.ts";
import {
  forwardSettingsToShell,
  publishSettings,
  receiveSettings,
  type SettingsAction,
} from "./settings-channel.ts";
import { type SettingsState, settingsRestored, settingsUpdated } from "./settings-slice.ts";

/** The shell between its own page and one editor page: it only passes records and actions on. */
function createShell() {
  const published: { settings: SettingsState; path: string }[] = [];
  const editors: ((settings: SettingsState) => void)[] = [];
  const owners: ((action: SettingsAction) => void)[] = [];
  const forwarded: SettingsAction[] = [];
  return {
    published,
    /** Delivers what editor pages sent. */
    deliver: () => {
      // `splice(0)` empties the queue before the owners run, so a later `deliver` does not hand
      // over the same action again.
      for (const action of forwarded.splice(0)) for (const owner of owners) owner(action);
    },
    publishPreferences: (settings: SettingsState, path: string) => {
      published.push({ settings, path });
      for (const editor of editors) editor(settings);
    },
    onPreferences: (listener: (settings: SettingsState) => void) => {
      editors.push(listener);
      return () => {};
    },
    changePreference: (action: SettingsAction) => {
      // Held back instead of passed on at once, so that a test can look at the editor between
      // sending and delivery.
      forwarded.push(action);
    },
    onPreferenceChange: (listener: (action: SettingsAction) => void) => {
      owners.push(listener);
      return () => {};
    },
  };
}

test("an editor page changes its settings only by way of the shell page", () => {
  const shell = createShell();
  const owner = configureStore({ reducer: appReducer });
  const editor = configureStore({
    reducer: appReducer,
    middleware: (defaults) => defaults().prepend(forwardSettingsToShell(shell)),
  });
  receiveSettings(editor, shell);
  publishSettings(owner, shell);
  // `isRestored` is still false, so the publication at the end of `publishSettings` is skipped.
  expect(shell.published).toEqual([]);
  owner.dispatch(settingsRestored(null));
  expect(shell.published).toMatchObject([{ path: "/" }]);

  const before = editor.getState();
  editor.dispatch(settingsUpdated({ defaultFunction: "SUBSTITUTION" }));
  // The same object, not just an equal one: the middleware returned without calling `next`, so no
  // reducer ran.
  expect(editor.getState()).toBe(before);
  shell.deliver();
  expect(shell.published).toMatchObject([{ path: "/" }, { path: "/substitution" }]);
  expect(editor.getState().settings).toEqual(owner.getState().settings);
  expect(editor.getState().settings.defaultFunction).toBe("SUBSTITUTION");
});

test("settings that were restored before anybody publishes them are published at once", () => {
  const shell = createShell();
  const owner = configureStore({ reducer: appReducer });
  owner.dispatch(settingsRestored(null));
  publishSettings(owner, shell);
  // Leaves the settings as they are, so the one publication is that made by `publishSettings`
  // itself.
  owner.dispatch({ type: "anything else" });
  expect(shell.published).toHaveLength(1);
});
