import type { RouteId } from "@sievelab/schemas";
import { createEditorPath } from "@sievelab/shared";
import { Outlet, type RouteObject, redirect } from "react-router";
import { accountRoute } from "../../account/index.ts";
import { RouteError } from "../../dialogs/index.ts";
import { libraryRoute } from "../../library/index.ts";
import { TextPipeline } from "../../pipeline/index.ts";
import { quizRoute } from "../../quiz/index.ts";
import type { RouteHandle } from "../../store/index.ts";
import {
  EditorPageLayout,
  loadEditorRoute,
  RegexEditor,
  shouldRevalidateEditorRoute,
} from "../../workbench/index.ts";
import { aliasEditorRedirects, aliasPipelineRedirects } from "./alias-redirects.ts";
import { AppLayout } from "./app-layout.tsx";
import { createSignInRoute, SignInOnRequest } from "./sign-in-routes.tsx";

/** Belong to the mode of unit tests alone. */
const unitTestTools = ["unit-test-code-generator", "unit-test-result-export"] as const;

const regexHandle: RouteHandle = {
  routeId: "regex",
  rightSidebar: "editor",
  editorRegexSource: "regex-editor",
  hiddenEditorCapabilities: unitTestTools,
};

/** The modes of the regex editor; a match stands at the path itself. */
const editorModeRoutes: RouteObject[] = [
  { index: true, handle: { ...regexHandle, editorMode: "match" } satisfies RouteHandle },
  {
    path: "substitution",
    handle: { ...regexHandle, editorMode: "substitution" } satisfies RouteHandle,
  },
  {
    path: "extraction",
    handle: {
      ...regexHandle,
      editorMode: "extraction",
      hiddenEditorCapabilities: [...unitTestTools, "copy-shareable-link", "code-generator"],
    } satisfies RouteHandle,
  },
  {
    path: "unit-tests",
    handle: {
      ...regexHandle,
      editorMode: "unit-tests",
      hiddenEditorCapabilities: [
        "copy-shareable-link",
        "code-generator",
        "regex-debugger",
        "regex-converter",
        "export-matches",
        "benchmark-regex",
      ],
    } satisfies RouteHandle,
  },
].map((route) => ({ ...route, element: <RegexEditor /> }));

const pipelineRoute: RouteObject = {
  index: true,
  element: <TextPipeline />,
  handle: {
    routeId: "text-pipeline",
    rightSidebar: "editor",
    editorMode: "text-pipeline",
    editorRegexSource: "pipeline-layer",
    hiddenEditorCapabilities: [
      ...unitTestTools,
      "regex-converter",
      "copy-shareable-link",
      "code-generator",
      "export-matches",
    ],
  } satisfies RouteHandle,
};

/** An editor, whose loader brings its workspace into the store before it is drawn. */
const createEditorRoute = (children: RouteObject[]) =>
  ({
    element: <EditorPageLayout />,
    loader: loadEditorRoute,
    shouldRevalidate: shouldRevalidateEditorRoute,
    children,
  }) satisfies RouteObject;

const editorRoute = createEditorRoute(editorModeRoutes);
const textPipelineRoute = createEditorRoute([pipelineRoute]);

/** The pages among these routes, by what their handles say. */
export function listPages(routes: readonly RouteObject[]): RouteId[] {
  return routes.flatMap(({ handle, children = [] }) => {
    const { routeId }: RouteHandle = handle ?? {};
    return [...(routeId ? [routeId] : []), ...listPages(children)];
  });
}

/**
 * Every path of an editor page, with what it shows or where it leads. Menus lead to a page as soon as
 * its route stands here.
 */
export function createRouteTable(): RouteObject[] {
  const routes: RouteObject[] = [
    {
      path: "/",
      // Outside of the error page's reach: from there, too, links lead to pages that ask for it.
      element: (
        <>
          <SignInOnRequest />
          <Outlet />
        </>
      ),
      // The tab shows that it is loading.
      hydrateFallbackElement: <></>,
      children: [
        {
          element: <AppLayout />,
          errorElement: <RouteError />,
          children: [
            libraryRoute,
            createSignInRoute([accountRoute, quizRoute], () => routes),
            editorRoute,
            { path: "r/:permalinkFragment/:version?", ...editorRoute },
            { path: "r/:permalinkFragment/:version?", children: aliasPipelineRedirects },
            { path: "r/:permalinkFragment/:version?", children: aliasEditorRedirects },
            { path: "pipeline", ...textPipelineRoute },
            { path: "p/:permalinkFragment/:version?", ...textPipelineRoute },
            {
              path: "p",
              loader: ({ url: { search, hash } }) =>
                redirect(createEditorPath({ editorMode: "text-pipeline", search }) + hash, 308),
            },
            ...aliasPipelineRedirects,
            ...aliasEditorRedirects,
          ],
        },
      ],
    },
  ];
  return routes;
}
