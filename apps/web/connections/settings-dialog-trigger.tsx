import { Dialog } from "@base-ui/react/dialog";
import type { ComponentProps } from "react";
import { settingsDialogHandle } from "./page-dialogs.ts";

type SettingsDialogTriggerProps = Omit<
  ComponentProps<typeof Dialog.Trigger>,
  "handle" | "payload"
> & {
  /** The key of the setting to bring into view, or null. */
  payload: string | null;
};

/**
 * Opens the settings; made to be the `render` of a button that stays. What vanishes when it is pressed,
 * such as a menu's entry, calls `settingsDialogHandle` itself: a payload goes with its trigger.
 */
export function SettingsDialogTrigger(props: SettingsDialogTriggerProps) {
  return <Dialog.Trigger handle={settingsDialogHandle} {...props} />;
}
