import { isDocumentReadyToStart } from "./start/document-readiness.ts";
import { startApplication } from "./start/start-application.tsx";

/** Starts the page once its style sheets hold: the first view measures itself by them. */
function startWhenReady(): void {
  if (!isDocumentReadyToStart()) return;
  document.removeEventListener("readystatechange", startWhenReady);
  void startApplication();
}

document.addEventListener("readystatechange", startWhenReady);
startWhenReady();
