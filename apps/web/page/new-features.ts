import { useCallback, useEffect, useState } from "react";
import { appEvents } from "./app-events.ts";
import { BUILD_TIME, VERSION_TEXT } from "./build-info.ts";
import { localStore } from "./local-store.ts";

const STORAGE_KEY = "new-feature-indicator";
const DAY = 86_400_000;

/** When each feature came out, which ends its mark in time. */
const releaseDates = {
  "whats-new": BUILD_TIME,
  "ai-assistant": new Date("2026-11-15"),
  "regex-diagram": new Date("2026-11-15"),
  "regex-debugger": new Date("2026-09-17"),
  "regex-converter": new Date("2026-10-04"),
  "export-matches": new Date("2026-02-26"),
  "pro-benchmark-regex": new Date("2026-04-18"),
  "pro-format-regex": new Date("2026-04-26"),
  "pro-unit-test-code-generator": new Date("2026-11-04"),
  "pro-unit-test-result-export": new Date("2026-11-04"),
  "pro-redos-analyzer": new Date("2026-07-21"),
  "pro-text-pipeline": new Date("2026-10-24"),
  "pro-multiple-test-strings": new Date("2026-08-01"),
};

export type NewFeature = keyof typeof releaseDates;

/** Tells whether a feature came out more than `ttl` days before `now`; 0 and Infinity never end. */
function isNoLongerNew(id: NewFeature, ttl: number, now: number): boolean {
  return ttl > 0 && now - releaseDates[id].getTime() > ttl * DAY;
}

/** The news of each release are a feature of their own. */
function getStoredId(id: NewFeature | undefined): string | undefined {
  return id === "whats-new" ? `${VERSION_TEXT}-${id}` : id;
}

function readSeen(): unknown[] {
  const seen = localStore.get(STORAGE_KEY);
  return Array.isArray(seen) ? seen : [];
}

/**
 * Takes the news as seen by a new user, who knows no version before this one. A user is new while
 * nothing is stored, so this comes before anything that a page stores.
 */
export function skipNewsForNewUser(): void {
  if (localStore.isEmpty()) localStore.save(STORAGE_KEY, [getStoredId("whats-new")]);
}

/**
 * Whether to point out a new feature, for `ttl` days after its release or until it was seen. What has no
 * id never was new.
 */
export function useNewFeatureIndicator({ id, ttl = 7 }: { id?: NewFeature; ttl?: number }): {
  isVisible: boolean;
  markSeen: () => void;
} {
  const [now] = useState(Date.now);
  const [seen, setSeen] = useState(readSeen);
  const storedId = getStoredId(id);
  const isOver = id === undefined || isNoLongerNew(id, ttl, now);

  useEffect(() => {
    const update = () => setSeen(readSeen());
    const updateFromOtherPage = ({ key }: StorageEvent) => {
      if (key === STORAGE_KEY) update();
    };
    appEvents.on("newIndicator:updated", update);
    window.addEventListener("storage", updateFromOtherPage);
    return () => {
      appEvents.off("newIndicator:updated", update);
      window.removeEventListener("storage", updateFromOtherPage);
    };
  }, []);

  const markSeen = useCallback(() => {
    // Read again: other pages write the same list.
    const latest = readSeen();
    if (isOver || latest.includes(storedId)) return;
    localStore.save(STORAGE_KEY, [...latest, storedId]);
    appEvents.emit("newIndicator:updated");
  }, [isOver, storedId]);

  return { isVisible: !isOver && !seen.includes(storedId), markSeen };
}
