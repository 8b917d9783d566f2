/*
 * Answers old editor addresses with redirects whose targets createEditorPath builds from the
 * permalink in the route's params, a mode and the query string. The first loader and those of the
 * pipelines serve addresses with and without a permalink alike, since spreading a missing one adds
 * no properties. Status 308 marks each move as permanent.
 */
import {
  createEditorPath,
  LIST_SUBSTITUTION_ROUTE,
  PIPELINE_ROUTE_ALIASES,
} from "@sievelab/shared";
import { type RouteObject, redirect } from "react-router";
import { readPermalinkParams } from "../../workbench/index.ts";

/** Old paths of extractions, and whatever else stands behind a permalink. */
export const legacyEditorRedirects: RouteObject[] = [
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
      // The star matches whatever is left over, so without a permalink there is no editor to lead
      // to.
      if (!permalink) throw new Response(null, { status: 404, statusText: "Not Found" });
      return redirect(createEditorPath({ ...permalink, search }), 308);
    },
  },
];

/** Old paths of text pipelines, with and without a permalink before them. */
export const legacyPipelineRedirects: RouteObject[] = PIPELINE_ROUTE_ALIASES.map((path) => ({
  path,
  loader: ({ params, url: { search, hash } }) => {
    const permalink = readPermalinkParams(params);
    const target = createEditorPath({ ...permalink, editorMode: "text-pipeline", search });
    return redirect(target + hash, 308);
  },
}));
