export { CopyableRegexDisplay } from "./copyable-regex-display.tsx";
export { RegexDisplay } from "./regex-display.tsx";
export { type RegexPaste, readRegexLiteral, writeRegexLiteral } from "./regex-literal.ts";
export { RegexTokenText } from "./regex-token-text.tsx";
export { type StyledTokenRun, toStyledTokenRuns } from "./styled-token-runs.ts";
export { getTokenClassName } from "./token-class-name.ts";
