/*
 * Serves substitution requests with the host's own regex engine, extracting or substituting by the
 * mode, with `forgetLastMatch` called even after an error.
 */
import { serveSubstitutions } from "../serve-engine.ts";
import { forgetLastMatch } from "./cached-regex.ts";
import { extract, substitute } from "./substitute.ts";

serveSubstitutions((payload, { extractionMode }) => {
  try {
    return extractionMode ? extract(payload) : substitute(payload);
  } finally {
    forgetLastMatch();
  }
});
