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

/** Opens the settings; made to be the `render` of a menu entry or a button. */
export function SettingsDialogTrigger(props: SettingsDialogTriggerProps) {
  return <Dialog.Trigger handle={settingsDialogHandle} {...props} />;
}
