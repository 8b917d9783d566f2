/*
 * Shows an update of the desktop application as a single icon button that changes with the
 * update's state. The runtime pushes the state, describeStep turns it into a tooltip, an icon and
 * perhaps a disabled flag, and the component spreads these over its button or draws nothing. A
 * click hands the same state back to the runtime, and a rejected promise ends in an error toast.
 */
import type { DesktopUpdateState } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { CircleArrowDown, RefreshCw, RotateCcw } from "lucide-react";
import { getDesktopRuntime, showToast, usePushedValue } from "../../page/index.ts";
import { IconButton, type IconButtonProps, ProgressRing } from "../../ui/index.ts";

/** The next step of an update, or null while there is nothing to do about one. */
function describeStep({
  status,
  percent,
  error,
}: DesktopUpdateState): Pick<IconButtonProps, "tooltip" | "icon" | "disabled"> | null {
  switch (status) {
    case "available":
      return error
        ? { tooltip: t("Retry download"), icon: RefreshCw }
        : { tooltip: t("Update available"), icon: CircleArrowDown };
    case "downloading":
      // A missing percent reads as 0 in the text, while the ring gets the raw value; 41.6 is shown
      // as 42%.
      return {
        tooltip: t("Downloading update… {1}%", Math.round(percent ?? 0)),
        icon: <ProgressRing progress={percent} />,
        disabled: true,
      };
    case "downloaded":
      return { tooltip: t("Restart and apply"), icon: RotateCcw };
    default:
      return null;
  }
}

/** The entry of the navigation rail that takes an update of the application a step further. */
export function DesktopUpdateButton({ className }: { className?: string }) {
  const runtime = getDesktopRuntime();
  const state = usePushedValue(runtime.onUpdate, runtime.bootstrap.update);
  const step = describeStep(state);
  if (!step) return null;

  function applyUpdate(): void {
    runtime.applyUpdate(state).catch((error) => {
      showToast(String(error.message), { type: "error", title: t("Update failed") });
    });
  }

  return (
    <IconButton
      variant="subtle"
      color="blue"
      className={className}
      tooltipDirection="right"
      onClick={applyUpdate}
      {...step}
    />
  );
}
