/*
 * Gathers the addresses that the page links to. Those of the documentation are resolved against
 * one home address while the module loads, so a home that is no valid URL makes the import itself
 * fail; the others are written out in full.
 */
import { DOCS_HOME_URL } from "@sievelab/shared";

export { DOCS_HOME_URL, FEEDBACK_MAIL_URL } from "@sievelab/shared";

/**
 * Paths are given without a leading slash, which would drop the path of the home. The home needs a
 * slash at its end: from /help/ "workspaces/" leads to /help/workspaces/, but from /help to
 * /workspaces/.
 */
function docs(path: string): string {
  return new URL(path, DOCS_HOME_URL).href;
}

export const APPLICATION_DOCS_URL = docs("application/");
export const LAYOUT_DOCS_URL = docs("editor/layout/");
export const ENGINES_DOCS_URL = docs("editor/engines/");
export const UNIT_TESTS_DOCS_URL = docs("editor/unit-tests/");
export const PRIVACY_DOCS_URL = docs("application/privacy/");
export const SELF_HOSTING_DOCS_URL = docs("enterprise/licenses/");
export const MCP_DOCS_URL = docs("application/mcp/");
export const REGEX_PARSER_DOCS_URL = docs("regex-parser/");
export const ENTERPRISE_SPONSOR_DOCS_URL = docs("enterprise/sponsors/");
export const WORKSPACES_DOCS_URL = docs("workspaces/");

/** The documentation that panels offer about themselves. */
export const FEATURE_HELP_LINKS = {
  assistant: { docs: docs("application/ai-assistant/") },
  pipeline: { docs: docs("text-pipelines/") },
};

export const ISSUE_TRACKER_URL = "https://issues.sievelab.example/";
export const COMMUNITY_CHAT_URL = "https://chat.sievelab.example/";
/** Whoever opens it puts a name for the user in the place of `<NICKNAME>`. */
export const IRC_CHAT_URL = "https://irc.sievelab.example/?nick=<NICKNAME>&chan=sievelab";
export const X_ACCOUNT_URL = "https://x.sievelab.example/";
export const BLUESKY_ACCOUNT_URL = "https://bluesky.sievelab.example/";
export const SPONSOR_URL = "https://sponsors.sievelab.example/";
