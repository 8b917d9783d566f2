/*
 * Works out which flavour the quick reference is for and hands it to the panel, whose code is
 * imported on demand after the first view. It also closes an open entry that belongs to another
 * flavour.
 */
import { useEffect } from "react";
import { firstView, usePageValue } from "../page/index.ts";
import { useActiveRegex, useAppSelector, useRouteHandleValue } from "../store/index.ts";
import { createLazyPanel, loadAfter } from "../ui/index.ts";
import { openReferenceEntry } from "./reference-view.ts";

const Quickref = createLazyPanel(
  loadAfter(firstView, async () => (await import("./panel/quickref.tsx")).Quickref),
);

/** The quick reference of the flavour that the user works in, fetched when it is first shown. */
export function QuickrefSection() {
  const isQuiz = useRouteHandleValue("rightSidebar") === "quiz";
  const activeFlavor = useActiveRegex()?.flavor;
  const defaultFlavor = useAppSelector(({ settings }) => settings.defaultFlavor);
  // The quiz overrides the editor: "pcre2" applies there even if the active regex has another
  // flavour.
  const flavor = isQuiz ? "pcre2" : (activeFlavor ?? defaultFlavor);

  const openEntry = usePageValue(openReferenceEntry);
  useEffect(() => {
    if (openEntry && openEntry.flavor !== flavor) openReferenceEntry.set(null);
  }, [openEntry, flavor]);

  return <Quickref flavor={flavor} />;
}
