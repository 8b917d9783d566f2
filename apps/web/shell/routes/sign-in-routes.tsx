import { buildQueryString, normalizeReturnPath, withoutDialogParams } from "@sievelab/shared";
import { useEffect } from "react";
import {
  createPath,
  type LoaderFunctionArgs,
  matchRoutes,
  type RouteObject,
  redirect,
  useLocation,
  useNavigate,
} from "react-router";
import { getRouterStore, type RouteHandle, useSessionActions } from "../../store/index.ts";

/** The value of the parameter `dialog` that asks the page to sign the user in. */
const SIGN_IN = "sign-in";

/**
 * Keeps pages for whoever is signed in. Anybody else stays on the page they are on, which asks them to
 * sign in and then goes on to the page that they wanted.
 */
export function createSignInRoute(
  children: RouteObject[],
  getRoutes: () => RouteObject[],
): RouteObject {
  function requireSignIn({ context, request }: LoaderFunctionArgs): Response | null {
    if (getRouterStore(context).getState().user.signedIn) return null;
    const wanted = new URL(request.url);
    const present = new URL(window.location.href);
    const matches = matchRoutes(getRoutes(), present);
    const canStay = matches?.every(
      ({ route }) => !(route.handle as RouteHandle | undefined)?.requiresSignIn,
    );
    const returnTo =
      wanted.searchParams.get("dialog") === SIGN_IN
        ? normalizeReturnPath(wanted.searchParams.get("returnTo"))
        : createPath(wanted);
    const query = { dialog: SIGN_IN, returnTo };
    return redirect(
      createPath({
        pathname: canStay ? present.pathname : "/",
        search: buildQueryString(query, withoutDialogParams(present.search)),
        hash: present.hash,
      }),
    );
  }
  return {
    handle: { requiresSignIn: true } satisfies RouteHandle,
    loader: requireSignIn,
    // The user may have signed out since.
    shouldRevalidate: () => true,
    children,
  };
}

/** Signs the user in when the address asks for it. */
export function SignInOnRequest() {
  const location = useLocation();
  const navigate = useNavigate();
  const { signIn } = useSessionActions();
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each step of the history
  useEffect(() => {
    const query = new URLSearchParams(location.search);
    if (query.get("dialog") !== SIGN_IN) return;
    const returnPath = normalizeReturnPath(query.get("returnTo"));
    const search = withoutDialogParams(location.search);
    void navigate({ ...location, search }, { replace: true });
    // A step of its own: unsaved changes are asked about, and the way back leads to this page.
    void signIn(() => returnPath !== null && navigate(returnPath));
  }, [location.key]);
  return null;
}
