import { createContext, type RefObject, useContext, useEffect, useRef } from "react";
import type { SettingName } from "../settings-access.ts";

/** How long the field that the user was sent to stands out, in milliseconds. */
const HIGHLIGHT_TIME = 8000;

/** The setting that the user was sent to, while its field stands out. */
export const SettingTargetContext = createContext<{
  name: SettingName | null;
  setTarget: (name: SettingName | null) => void;
}>({ name: null, setTarget: () => {} });

/** Brings the field of a setting into view when the user was sent to it. */
export function useSettingTarget(name: SettingName): {
  ref: RefObject<HTMLDivElement | null>;
  isTarget: boolean;
} {
  const { name: target, setTarget } = useContext(SettingTargetContext);
  const ref = useRef<HTMLDivElement>(null);
  const isTarget = target === name;
  useEffect(() => {
    if (!isTarget) return;
    ref.current?.scrollIntoView({ block: "center", behavior: "instant" });
    const timer = setTimeout(() => setTarget(null), HIGHLIGHT_TIME);
    return () => clearTimeout(timer);
  }, [isTarget, setTarget]);
  return { ref, isTarget };
}
