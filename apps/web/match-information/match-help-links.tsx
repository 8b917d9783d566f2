import { t } from "@sievelab/translations";
import { useEditorCapability } from "../store/index.ts";
import { Button, regexDebuggerDialogHandle } from "../ui/index.ts";

/** Offers what helps to find out why a pattern does not do what it should. */
export function MatchHelpLinks() {
  const { status } = useEditorCapability("regex-debugger", "contextual");
  if (status !== "available") return null;
  return (
    <Button
      variant="text"
      text={t("Debug this regex")}
      onClick={() => regexDebuggerDialogHandle.openWithPayload({ testId: null })}
    />
  );
}
