export { CopyableRegexDisplay } from "./copyable-regex-display.tsx";
export { RegexDisplay, type RegexDisplayProps } from "./regex-display.tsx";
export { RegexTokenText } from "./regex-token-text.tsx";
