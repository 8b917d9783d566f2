import { createContext } from "react";
import type { SettingName } from "../settings-access.ts";

/** What is searched for, and in which section the fields within stand. */
export interface SettingsSearch {
  query: string;
  /** The group and the section, such as "General › Behavior". */
  path: string;
  onSelect: (name: SettingName) => void;
}

/** Makes the fields within show themselves as results of a search, or not at all. */
export const SettingsSearchContext = createContext<SettingsSearch | null>(null);
