import type { SettingsAccess } from "../settings-access.ts";

/** What the dialog and its search give to each section. */
export interface SettingsSectionProps extends SettingsAccess {
  id: string;
  title: string;
}
