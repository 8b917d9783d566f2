/*
 * Shows a spinner, a changing text and the time elapsed since a request started. A timer ticks
 * once a second, and both the text and the clock are derived from the same number of seconds. Once
 * the assistant is no longer thinking but the indicator is still mounted, the text becomes
 * "Checking…" while the clock runs on.
 */
import { type TextKey, t } from "@sievelab/translations";
import { useEffect, useState } from "react";
import { useAppSelector } from "../../store/index.ts";
import { SpinnerIcon } from "../../ui/index.ts";
import { type AssistantMode, selectAssistantThinking } from "../state/assistant-selectors.ts";
import styles from "./thinking-indicator.module.css";

/** How long each message stays, in seconds. */
const MESSAGE_DURATION = 6;

const messages: Record<AssistantMode, TextKey[]> = {
  regex: [
    "Constructing an irregular expression…",
    "Negotiating with quantifiers…",
    "Rounding up stray parentheses…",
    "Connecting the dots…",
    "Keeping the greed in check…",
    "Avoiding unnecessary backtracking…",
    "Giving characters some class…",
    "Finding common patterns…",
    "Putting anchors in their place…",
    "Taking a positive lookahead…",
  ],
  pipeline: [
    "Going with the flow…",
    "Untangling the pipeline…",
    "Cleaning the pipes…",
    "Calling the plumber…",
    "Checking for leaks…",
    "Connecting the layers…",
    "Trimming the excess…",
    "Sorting out the flow…",
    "Keeping the layers in line…",
    "Turning the right valves…",
  ],
};

/**
 * A Fisher–Yates shuffle on a copy, since the message lists above are shared by all indicators.
 * `other` may equal `index`, which leaves that item in place.
 */
function shuffle<Item>(items: readonly Item[]): Item[] {
  const shuffled = [...items];
  for (let index = shuffled.length - 1; index > 0; index -= 1) {
    const other = Math.floor(Math.random() * (index + 1));
    [shuffled[index], shuffled[other]] = [shuffled[other]!, shuffled[index]!];
  }
  return shuffled;
}

/** Says that a question is under way, and for how long. Each question gets a new one. */
export function ThinkingIndicator({ mode, startedAt }: { mode: AssistantMode; startedAt: number }) {
  const isThinking = useAppSelector(selectAssistantThinking);
  // The initializer runs once per mount, so the order holds through the renders of each second.
  // "Thinking…" always comes first.
  const [texts] = useState((): TextKey[] => [
    "Thinking…",
    ...shuffle<TextKey>(["Rethinking life decisions…", ...messages[mode]]),
  ]);
  // Taken from the clock instead of counting ticks, so a late or throttled timer causes no drift.
  // Never below zero, even if the clock is behind `startedAt`.
  const getSeconds = () => Math.max(0, Math.floor((Date.now() - startedAt) / 1000));
  const [seconds, setSeconds] = useState(getSeconds);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another question has another indicator
  useEffect(() => {
    // The timer keeps the `startedAt` of the first render. That is right only because the
    // conversation gives the indicator the request's id as its key.
    const timer = setInterval(() => setSeconds(getSeconds()), 1000);
    return () => clearInterval(timer);
  }, []);
  // Seconds 0–5 show the first text and 6–11 the second. There are 12 texts, so at 72 seconds the
  // first returns.
  const text = texts[Math.floor(seconds / MESSAGE_DURATION) % texts.length]!;
  return (
    <div
      role="status"
      aria-label={isThinking ? t("Thinking…") : t("Checking…")}
      className={styles.indicator}
    >
      <SpinnerIcon />
      <span aria-hidden>{isThinking ? t(text) : t("Checking…")}</span>
      <time aria-hidden>
        {`${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, "0")}`}
      </time>
    </div>
  );
}
