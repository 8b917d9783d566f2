import {
  createEditorPath,
  type EditorPermalink,
  LIST_SUBSTITUTION_ROUTE,
  PIPELINE_ROUTE_ALIASES,
  parseEditorPermalink,
} from "@sievelab/shared";
import { type Params, type RouteObject, redirect } from "react-router";

/** Other names for the paths of extractions, and whatever else stands behind a permalink. */
export const aliasEditorRedirects: RouteObject[] = [
  {
    path: LIST_SUBSTITUTION_ROUTE,
    loader: ({ params, url: { search, hash } }) => {
      const permalink = readPermalinkParams(params);
      const path = createEditorPath({ ...permalink, editorMode: "extraction", search });
      return redirect(path + hash, 308);
    },
  },
  {
    path: "*",
    loader: ({ params, url: { search } }) => {
      const permalink = readPermalinkParams(params);
      if (!permalink) throw new Response(null, { status: 404, statusText: "Not Found" });
      return redirect(createEditorPath({ ...permalink, search }), 308);
    },
  },
];

/** Other names for the paths of text pipelines, with and without a permalink before them. */
export const aliasPipelineRedirects: RouteObject[] = PIPELINE_ROUTE_ALIASES.map((path) => ({
  path,
  loader: ({ params, url: { search, hash } }) => {
    const permalink = readPermalinkParams(params);
    const target = createEditorPath({ ...permalink, editorMode: "text-pipeline", search });
    return redirect(target + hash, 308);
  },
}));

/** The permalink that a path names, if it names one; an impossible one is a page that is not there. */
function readPermalinkParams({ permalinkFragment, version }: Params): EditorPermalink | null {
  if (permalinkFragment === undefined) return null;
  const permalink = parseEditorPermalink(permalinkFragment, version);
  if (!permalink) throw new Response(null, { status: 404, statusText: "Not Found" });
  return permalink;
}
