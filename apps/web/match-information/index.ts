export { describeFirstError } from "./first-error.ts";
export { GroupContent } from "./group-content.tsx";
export { getMatchColorNumber } from "./match-color-number.ts";
export { MatchErrorBadge } from "./match-error-badge.tsx";
export { getMatchErrorLabel } from "./match-errors.ts";
export { MatchInformation } from "./match-information.tsx";
export { ReplacementErrorBadge } from "./replacement-error-badge.tsx";
