/*
 * Waits for the nearest moment at which a used allowance or a cooldown ends, then clears what has
 * ended in the store. The cleared state yields a new deadline, which runs the effect again. A
 * renewed allowance also brings a toast and a fresh fetch of the usage.
 */
import { t } from "@sievelab/translations";
import { useEffect } from "react";
import { showToast } from "../page/index.ts";
import { api, type RootState, useAppSelector, useAppStore } from "../store/index.ts";
import { selectAssistant, selectAssistantUsageUnmetered } from "./state/assistant-selectors.ts";
import { assistantDeadlinesReached } from "./state/assistant-slice.ts";

/** The longest time that a timer can wait, in milliseconds. */
const LONGEST_TIMER = 2 ** 31 - 1;

/**
 * Infinity stands for no deadline, so `Math.min` passes over it.
 */
const readTime = (date: string | null) => (date === null ? Infinity : Date.parse(date));

/** When a part of the allowance that is in use starts afresh, in milliseconds since 1970. */
export function getNextAllowanceReset(state: RootState): number {
  if (selectAssistantUsageUnmetered(state)) return Infinity;
  const { day, month, resetDay, resetMonth } = selectAssistant(state).usage;
  // With `day` at 40 and `month` at 0, only `resetDay` counts.
  return Math.min(day ? readTime(resetDay) : Infinity, month ? readTime(resetMonth) : Infinity);
}

const selectDeadline = (state: RootState) =>
  Math.min(getNextAllowanceReset(state), readTime(selectAssistant(state).cooldown));

/** Waits until something may be asked again, and tells of a new allowance. */
export function useAllowanceWatch(): void {
  const store = useAppStore();
  const deadline = useAppSelector(selectDeadline);
  useEffect(() => {
    if (deadline === Infinity) return;
    let timer: ReturnType<typeof setTimeout>;
    function check(): void {
      const now = Date.now();
      if (now < deadline) {
        // A longer delay would overflow and fire at once. Thirty days, 2,592,000,000 ms, are
        // therefore waited for in two steps.
        timer = setTimeout(check, Math.min(deadline - now, LONGEST_TIMER));
        return;
      }
      const state = store.getState();
      // Must be read before the dispatch, which sets the percentages to 0 and so hides the reset.
      const isNewAllowance = getNextAllowanceReset(state) <= now;
      const isNewMonth = readTime(selectAssistant(state).usage.resetMonth) <= now;
      store.dispatch(assistantDeadlinesReached(now));
      // Only a cooldown has ended, which needs no toast.
      if (!isNewAllowance) return;
      const message = isNewMonth
        ? t("Your monthly AI allowance has reset.")
        : t("Your daily AI allowance has reset.");
      showToast(message, { type: "success" });
      store.dispatch(api.util.invalidateTags(["AssistantUsage"]));
    }
    check();
    return () => clearTimeout(timer);
  }, [deadline, store]);
}
