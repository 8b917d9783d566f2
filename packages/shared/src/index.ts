export { ASSISTANT_LIMITS } from "./assistant-limits.ts";
export { buildQueryString } from "./build-query-string.ts";
export {
  DEFAULT_UPSTREAM,
  DESKTOP_EDITIONS,
  DESKTOP_PRODUCTS,
  type DesktopEdition,
  type DesktopProduct,
  MAX_LOGIN_TIMEOUT_MS,
  MAX_TAB_NAME_LENGTH,
  TOOLBAR_TOOLTIP_WINDOW,
} from "./desktop-products.ts";
export * from "./editor-paths/index.ts";
export { EDITOR_ORIGIN, getEditorUrl } from "./editor-url.ts";
export { getErrorMessage } from "./error-message.ts";
export { isRecord } from "./is-record.ts";
export {
  type MenuShortcut,
  SAVE_WORKSPACE,
  TOGGLE_SIDEBAR,
  UPDATE_WORKSPACE,
} from "./menu-shortcuts.ts";
export { DOCS_HOME_URL, FEEDBACK_MAIL_URL, hasRealHost } from "./product-links.ts";
export { getQuizScore } from "./quiz-score.ts";
