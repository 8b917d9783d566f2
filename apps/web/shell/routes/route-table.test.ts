/*
 * Checks where addresses lead by running the route table without a browser page. All but the quiz
 * test go through load, which queries a static handler with a store of its own and folds the
 * outcome into one short string, so that redirects, pages and errors compare alike. The quiz test
 * uses a memory router instead, because it looks at the location after a navigation.
 */
import { configureStore } from "@reduxjs/toolkit";
import { createMemoryRouter, createStaticHandler, RouterContextProvider } from "react-router";
import { afterEach, expect, test, vi } from "vitest";
import {
  appReducer,
  type Settings,
  SIGNED_OUT_USER,
  sessionUpdated,
  settingsUpdated,
  storeRouterContext,
} from "../../store/index.ts";
import { createRouteTable } from "./route-table.tsx";

const { query } = createStaticHandler(createRouteTable());

// The sign-in tests put a window of their own in place, which must not reach the next test.
afterEach(() => vi.unstubAllGlobals());

/** Loads an address as a new page does; gives the status with where it leads or what it shows. */
async function load(
  address: string,
  settings: Partial<Settings> = {},
  signedIn = false,
): Promise<string> {
  const store = configureStore({ reducer: appReducer });
  const user = { ...SIGNED_OUT_USER, signedIn };
  store.dispatch(sessionUpdated({ user, allowAnonymousAssistantUsage: false }));
  store.dispatch(settingsUpdated(settings));
  const answer = await query(new Request(`http://editor.localhost${address}`), {
    requestContext: new RouterContextProvider(new Map([[storeRouterContext, store]])),
  });
  // A redirect ends the query with a Response, which becomes "308 /p/abc123/4" or the like.
  // Otherwise the last match is the deepest route, whose handle names the mode.
  if (answer instanceof Response) return `${answer.status} ${answer.headers.get("location")}`;
  const mode = answer.matches.at(-1)?.route.handle?.editorMode;
  return answer.errors ? String(answer.statusCode) : `${answer.statusCode} ${mode}`;
}

test.each([
  ["/", "200 match"],
  ["/substitution", "200 substitution"],
  ["/extraction?regex=a", "200 extraction"],
  ["/unit-tests", "200 unit-tests"],
  ["/pipeline", "200 text-pipeline"],
  ["/?subst=x", "308 /substitution?subst=x"],
  ["/?listSubst=x", "308 /extraction?listSubst=x"],
  ["/list-substitution?x=1#h", "308 /extraction?x=1#h"],
  ["/r/abc123/4/list-substitution?x=1#h", "308 /r/abc123/4/extraction?x=1#h"],
  ["/r/abc123/4/nope?x=1#h", "308 /r/abc123/4?x=1"],
  ["/r/abc123/4/subst-pipeline", "308 /p/abc123/4"],
  ["/r/abc123/text-pipeline", "308 /p/abc123/latest"],
  ["/text-pipeline?x=1#h", "308 /pipeline?x=1#h"],
  ["/p?x=1#h", "308 /pipeline?x=1#h"],
  ["/nope", "404"],
  ["/substitution/nope", "404"],
  ["/r/abc1234/1", "404"],
  ["/r/abc123/0", "404"],
  // A page, though nothing here answers it.
  ["/p/abc123", "500"],
])("the address %s gives %s", async (address, answer) => {
  expect(await load(address)).toBe(answer);
});

// The first row stays on the present page and keeps its query. In the second that page needs a
// sign-in itself, so "/" takes its place. In the third the return path decodes to "//example.org",
// which is refused, so no returnTo is left.
test.each([
  ["/r/abc123/4?x=1", "/account/all?page=2", "/r/abc123/4?x=1", "/account/all?page=2"],
  ["/account/all", "/account", "/?", "/account"],
  ["/", "/account/all?dialog=sign-in&returnTo=%2F%2Fexample.org", "/?", null],
])("whoever is at %s and wants %s signs in at %s", async (present, wanted, place, returnTo) => {
  // The loader reads the present page from window.location, since the request carries only the
  // wanted address.
  vi.stubGlobal("window", { location: new URL(present, "http://editor.localhost") });
  const query = returnTo ? `&returnTo=${encodeURIComponent(returnTo)}` : "";
  // "/?" already ends where the first parameter goes, while "/r/abc123/4?x=1" has one and needs
  // the ampersand.
  const sign = place.endsWith("?") ? "" : "&";
  expect(await load(wanted)).toBe(`302 ${place}${sign}dialog=sign-in${query}`);
});

test("a sign-in leads back to the task of the quiz that it was asked for at", async () => {
  vi.stubGlobal("window", { location: new URL("http://editor.localhost/") });
  const store = configureStore({ reducer: appReducer });
  const context = () => new RouterContextProvider(new Map([[storeRouterContext, store]]));
  const router = createMemoryRouter(createRouteTable(), { getContext: context });
  await router.navigate("/quiz/3");
  expect(router.state.location.search).toBe("?dialog=sign-in&returnTo=%2Fquiz%2F3");
  router.dispose();
});

test("the account's own address leads to the user's workspaces", async () => {
  expect(await load("/account", {}, true)).toBe("302 /account/mine");
});

test("a new editor opens in the mode that the user has chosen", async () => {
  const settings = { defaultFunction: "SUBSTITUTION" } as const;
  // The setting decides only for the bare address, and with a 302, since it may change; a path
  // that names its mode keeps it.
  expect(await load("/?regex=a", settings)).toBe("302 /substitution?regex=a");
  expect(await load("/extraction", settings)).toBe("200 extraction");
});
