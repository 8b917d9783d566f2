import type { Span, TokenHighlight } from "@sievelab/regex-parser";
import type { MatchGroup } from "../engines/index.ts";
import { type AppEvent, AppEventEmitter } from "./app-event-emitter.ts";

/** The events of a page, each with what it tells its listeners. */
interface AppEvents {
  /** The store is about to be read: whoever holds back an edit writes it now. */
  "flush:state": undefined;
  /** The first view of the page has loaded. */
  "initialView:ready": undefined;
  /** The shell page's loading screen is gone. */
  "splash:hidden": undefined;
  "matchGroup:click": MatchGroup;
  /** An example has taken the place of the pattern and the test string. */
  "example:loaded": undefined;
  /** The user has chosen another flavour for the pattern, and the store has it. */
  "regex:flavorSwitched": undefined;
  /** The active pattern is to be laid out over lines. */
  "regex:format": undefined;
  "regex:formatted": undefined;
  /** Some new feature was marked as seen. */
  "newIndicator:updated": undefined;
  /** The pointer entered a part of the explanation, or left it. */
  REGEX_TREEVIEW_LABEL_HOVER: TokenHighlight | null;
  /** The pointer entered a token of the pattern, or left it. */
  "patternToken:hover": Span | null;
}

type Name = keyof AppEvents;

export type AppEventListener<N extends Name> = (event: AppEvent, value: AppEvents[N]) => void;

/** The page's one emitter, for the few notices that do not belong in the store. */
export const appEvents: {
  /** Runs the listeners, the newest first, before it returns. */
  emit<N extends Name>(
    name: N,
    ...value: AppEvents[N] extends undefined ? [] : [AppEvents[N]]
  ): boolean;
  on<N extends Name>(name: N, listener: AppEventListener<N>): unknown;
  /** Like `on`, for the next emission only. */
  once<N extends Name>(name: N, listener: AppEventListener<N>): unknown;
  off<N extends Name>(name: N, listener: AppEventListener<N>): unknown;
} = new AppEventEmitter();
