import { type TextKey, t } from "@sievelab/translations";
import { showToast } from "../../page/index.ts";
import { Link, TranslatedText } from "../../ui/index.ts";

/** What to tell when something was switched, as title and text; {1} is a link to the workspace. */
export interface SwitchNews {
  on: readonly [TextKey, TextKey];
  off: readonly [TextKey, TextKey];
  /** The title when it stayed as it was. */
  failed: TextKey;
}

/** Tells what became of a request that switches something of a workspace. */
export async function reportChange(
  path: string,
  request: PromiseLike<{ error?: unknown }>,
  { on, off, failed }: SwitchNews,
  isOn: boolean,
): Promise<void> {
  const { error } = await request;
  const problem: readonly [TextKey, TextKey] = [
    failed,
    "Workspace {1} could not be updated. Please try again later.",
  ];
  const [title, text] = error ? problem : isOn ? on : off;
  showToast(<TranslatedText text={text} ph1={<Link to={path}>{path}</Link>} />, {
    type: error ? "error" : "success",
    title: t(title),
  });
}
