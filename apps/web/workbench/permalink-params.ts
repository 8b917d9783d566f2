import { type EditorPermalink, parseEditorPermalink } from "@sievelab/shared";
import type { Params } from "react-router";

/** The permalink that a path names, if it names one; an impossible one is a page that is not there. */
export function readPermalinkParams({
  permalinkFragment,
  version,
}: Params): EditorPermalink | null {
  if (permalinkFragment === undefined) return null;
  const permalink = parseEditorPermalink(permalinkFragment, version);
  if (!permalink) throw new Response(null, { status: 404, statusText: "Not Found" });
  return permalink;
}
