import type { UiEnvironment } from "../ui/index.ts";

/** Which of a shortcut's two chords counts. */
export type Platform = UiEnvironment["platform"];

interface BrowserIdentity {
  userAgent: string;
  /** Only Chromium has it, and only in pages of a secure origin. */
  userAgentData?: { platform?: string };
}

/** Tells the system from what the browser says of itself. */
export function detectPlatform({ userAgent, userAgentData }: BrowserIdentity): Platform {
  const isMac = [userAgentData?.platform, userAgent].some((name) => /mac/i.test(name ?? ""));
  return isMac ? "OSX" : "WINDOWS";
}

/** The system that the page runs on. */
export const PLATFORM: Platform =
  typeof navigator === "undefined" ? "WINDOWS" : detectPlatform(navigator);
