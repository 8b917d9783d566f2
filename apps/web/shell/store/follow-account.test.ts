/*
 * Runs followAccount against a real store and a hand-made onAccess that keeps the listener, so
 * that the test can report an account when it likes. A signed-out report comes first, then Anna's,
 * which must replace the user, drop the cached workspace and take the account's settings once.
 */
import { configureStore } from "@reduxjs/toolkit";
import type { AccountAccess } from "@sievelab/schemas";
import { expect, test, vi } from "vitest";
import { appEvents } from "../../page/index.ts";
import { answerRequests } from "../../store/backend/answer-requests.fixture.ts";
import { api, appReducer, SIGNED_OUT_USER, workspaceApi } from "../../store/index.ts";
import { followAccount } from "./follow-account.ts";

const anna = { ...SIGNED_OUT_USER, userId: 7, accountName: "Anna", signedIn: true };

test("a page follows the account", async () => {
  answerRequests(() => Response.json({}));
  const store = configureStore({
    reducer: appReducer,
    middleware: (defaults) => defaults().concat(api.middleware),
  });
  let tell = (_: AccountAccess) => {};
  const takeAccountSettings = vi.fn(async () => {});
  const onAccess = (listener: typeof tell) => {
    tell = listener;
    listener({ account: null, allowAnonymousAssistantUsage: false });
    return () => {};
  };
  followAccount(store, { onAccess }, takeAccountSettings);
  // followAccount starts to listen for this event when it is called, and only once. Emitted before
  // that call, it would leave changeUser waiting.
  appEvents.emit("initialView:ready");
  const query = { permalinkFragment: "abc123", version: 1 };
  await store.dispatch(workspaceApi.endpoints.getWorkspace.initiate(query));
  expect(takeAccountSettings).not.toHaveBeenCalled();

  tell({ account: anna, allowAnonymousAssistantUsage: true });
  expect(store.getState()).toMatchObject({
    user: { accountName: "Anna" },
    config: { allowAnonymousAssistantUsage: true },
  });
  // What the page had read for somebody else is gone.
  expect(workspaceApi.endpoints.getWorkspace.select(query)(store.getState()).data).toBe(undefined);
  // changeUser awaits readiness before it calls this, so the call comes after tell has returned.
  await expect.poll(() => takeAccountSettings.mock.calls).toHaveLength(1);
});
