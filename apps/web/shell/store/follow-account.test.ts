import { configureStore } from "@reduxjs/toolkit";
import type { AccountAccess, DesktopBootstrap } from "@sievelab/schemas";
import { expect, test } from "vitest";
import { appEvents } from "../../page/index.ts";
import { answerRequests } from "../../store/backend/answer-requests.fixture.ts";
import { api, appReducer, SIGNED_OUT_USER, workspaceApi } from "../../store/index.ts";
import { followAccount } from "./follow-account.ts";

const anna = { ...SIGNED_OUT_USER, userId: 7, accountName: "Anna", signedIn: true };

test.each(["shell", "workspace"] as const)("a %s page follows the account", async (role) => {
  const asked: string[] = [];
  answerRequests(({ url }) => {
    const { pathname } = new URL(url);
    asked.push(pathname);
    return Response.json(
      pathname === "/api/user/settings" ? { textSize: "large", updatedAt: Date.now() } : {},
    );
  });
  const store = configureStore({
    reducer: appReducer,
    middleware: (defaults) => defaults().concat(api.middleware),
  });
  let tell = (_: AccountAccess) => {};
  const bootstrap = { role } as DesktopBootstrap;
  followAccount(store, {
    bootstrap,
    onAccess(listener) {
      tell = listener;
      listener({ account: null, allowAnonymousAssistantUsage: false });
      return () => {};
    },
  });
  appEvents.emit("initialView:ready");
  const query = { permalinkFragment: "abc123", version: 1 };
  await store.dispatch(workspaceApi.endpoints.getWorkspace.initiate(query));
  asked.length = 0;

  tell({ account: anna, allowAnonymousAssistantUsage: true });
  expect(store.getState()).toMatchObject({
    user: { accountName: "Anna" },
    config: { allowAnonymousAssistantUsage: true },
  });
  // What the page had read for somebody else is gone.
  expect(workspaceApi.endpoints.getWorkspace.select(query)(store.getState()).data).toBe(undefined);
  // Only the shell page owns the settings.
  const size = role === "shell" ? "large" : "medium";
  await expect.poll(() => store.getState().settings.textSize).toBe(size);
  expect(asked).toEqual(role === "shell" ? ["/api/user/settings"] : []);
});
