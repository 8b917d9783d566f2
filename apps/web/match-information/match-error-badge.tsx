import type { EngineErrorValue } from "@sievelab/worker-client";
import { CircleAlert } from "lucide-react";
import { DebuggerButton } from "../connections/index.ts";
import { EngineErrorCode, getEngineErrorMessage } from "../engines/index.ts";
import { MetaListItem, Tooltip } from "../ui/index.ts";
import { getMatchErrorLabel, isBacktrackingLimit } from "./match-errors.ts";

interface MatchErrorBadgeProps {
  matchError: EngineErrorValue;
  /** The debugger can show what the engine was busy with. */
  canDebug?: boolean;
}

/** Names an error in a list of facts; a tooltip says more. */
export function MatchErrorBadge({ matchError, canDebug = false }: MatchErrorBadgeProps) {
  const tookTooLong =
    matchError === EngineErrorCode.TIMEOUT_ERROR || isBacktrackingLimit(matchError);
  return (
    <>
      <Tooltip multiline text={getEngineErrorMessage(matchError)}>
        <MetaListItem emphasis="strong" tabIndex={0}>
          <CircleAlert aria-hidden />
          {getMatchErrorLabel(matchError)}
        </MetaListItem>
      </Tooltip>
      {canDebug && tookTooLong && (
        <MetaListItem>
          <DebuggerButton />
        </MetaListItem>
      )}
    </>
  );
}
