export { CopyableRegexDisplay } from "./copyable-regex-display.tsx";
export { type RegexPaste, readRegexLiteral } from "./read-regex-literal.ts";
export { RegexDisplay } from "./regex-display.tsx";
export { RegexTokenText } from "./regex-token-text.tsx";
export { type StyledTokenRun, toStyledTokenRuns } from "./styled-token-runs.ts";
export { getTokenClassName } from "./token-class-name.ts";
export { writeRegexLiteral } from "./write-regex-literal.ts";
