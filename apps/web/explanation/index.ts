export { MatchErrorBadge } from "./match-information/match-error-badge.tsx";
export { MatchInformation } from "./match-information/match-information.tsx";
