function hasLoaded({ sheet }: HTMLLinkElement): boolean {
  return sheet !== null && sheet.cssRules.length > 0;
}

/** Whether the page's own style sheets are in force; a complete document has done all it can. */
export function isDocumentReadyToStart(): boolean {
  if (document.readyState !== "interactive") return document.readyState === "complete";
  const links = document.querySelectorAll<HTMLLinkElement>("link.sievelab-style");
  return [...links].every(hasLoaded);
}
