import type { EditorMode } from "@sievelab/shared";
import type { PipelineLayer } from "../pipeline-layer.ts";
import type { RegexData } from "../regex.ts";
import type { UnitTest } from "../unit-test.ts";

/** How much of the service a user has used. */
export interface AssistantUsage {
  /** Per cent of what a day allows; null when unknown, from 100 on used up. */
  day: number | null;
  month: number | null;
  /** No allowance applies to this user. */
  disabled: boolean;
  /** ISO dates and times at which the allowances start afresh. */
  resetDay: string | null;
  resetMonth: string | null;
}

/** A piece of a text that the user has marked for the assistant, with some of what surrounds it. */
export interface AssistantSelection {
  key: string;
  name: string;
  input: string;
  /** The marked piece and the start of `input`, in UTF-16 code units of the whole text. */
  from: number;
  to: number;
  excerptFrom: number;
  /** The length of the whole text. */
  inputLength: number;
  matchStatus: "matched" | "mixed" | "unmatched" | "unknown";
}

type WithId<Item> = Item extends unknown ? { id: string } & Omit<Item, "key"> : never;

/** A unit test as a conversation holds it. */
export type AssistantTest = WithId<UnitTest>;

type RegexMode = Exclude<EditorMode, "text-pipeline">;

interface Conversation {
  prompt: string;
  selections: AssistantSelection[];
  /** What the last reply gave; only the server looks inside. */
  conversation: unknown;
  /** The proposal that the user has before them, with how it did on their texts. */
  latestCandidate: unknown;
}

interface Reply {
  /** Markdown. */
  message: string;
  /** What was proposed besides and cannot be read: members of the reply, or layers by their names. */
  unread?: string[];
  conversation: unknown;
  usage: AssistantUsage;
}

export interface RegexAssistantRequest extends Conversation {
  context: RegexData & {
    operation: RegexMode;
    substitution: string;
    extraction: string;
    tests: AssistantTest[];
    testStrings: { id: string; name: string; value: string }[];
  };
}

/** Proposes whatever of a pattern, its flags, a replacement, tests and texts it holds. */
export interface RegexAssistantReply extends Reply {
  regex?: string;
  flags?: string;
  replacement?: string;
  operation?: RegexMode;
  tests: AssistantTest[];
  testStrings: { name?: string; value: string }[];
}

export interface PipelineAssistantRequest extends Conversation {
  context: {
    layers: PipelineLayer[];
    /** The layers that may change; null for all. */
    scope: { startKey: string; endKey: string } | null;
    defaultFlavor: RegexData["flavor"];
  };
  expectedOutput: { id: string; value: string } | null;
}

export interface PipelineAssistantReply extends Reply {
  /** The whole pipeline as proposed; absent without a proposal. */
  layers?: PipelineLayer[];
}
