import type {
  AssistantSelection,
  AssistantTest,
  AssistantUsage,
  PipelineAssistantRequest,
  PipelineLayer,
  RegexAssistantReply,
  RegexAssistantRequest,
  RegexData,
  TestString,
  UnitTest,
} from "@sievelab/schemas";
import type { EditorMode } from "@sievelab/shared";
import type {
  PipelineCheckSnapshot,
  PipelineProposalCheck,
  RegexCheckSnapshot,
  RegexProposalCheck,
} from "../checks/check-records.ts";

export type PipelineScope = NonNullable<PipelineAssistantRequest["context"]["scope"]>;
export type ExpectedOutput = NonNullable<PipelineAssistantRequest["expectedOutput"]>;

type AttachedTestString = RegexAssistantRequest["context"]["testStrings"][number];

/** What a message carried; `sourceKey` names the thing in the editor. */
export interface MessageAttachments {
  selections: AssistantSelection[];
  testStrings: { sourceKey: string; attachment: AttachedTestString }[];
  tests: { sourceKey: string; attachment: AssistantTest }[];
  expectedOutput: ExpectedOutput | null;
}

export interface UserMessage {
  role: "user";
  content: string;
  /** In milliseconds since 1970. */
  sentAt: number;
  attachments: MessageAttachments;
  /** The layers that may change, in words; null outside the pipeline. */
  target: string | null;
}

export type AssistantMessage =
  | UserMessage
  | {
      role: "assistant";
      content: string;
      /** What it proposed besides and could not be read, by names. */
      unread: string[];
    };

/** Keys of what the next message carries. */
export interface AttachedKeys {
  tests: string[];
  testStrings: string[];
}

/** The question under way: first the server answers, then its proposal is tried here. */
interface ActiveRequest {
  requestId: string;
  phase: "thinking" | "checking";
  startedAt: number;
  /** Only while the server answers. */
  message: UserMessage | null;
}

/** A whole pattern with its texts, put together from an answer and what it left as it was. */
export interface RegexCandidate extends RegexData {
  operation: RegexMode;
  substitution: string;
  extraction: string;
  examples: Pick<RegexAssistantReply, "tests" | "testStrings">;
}

export type RegexMode = Exclude<EditorMode, "text-pipeline">;

export interface RegexSuggestion {
  candidate: RegexCandidate;
  /** The workspace as the question told of it. */
  context: Omit<RegexAssistantRequest["context"], "tests" | "testStrings">;
  /** The place of the answer among the messages. */
  messageIndex: number;
  changes: { regex: boolean; replacement: boolean };
  verification: RegexVerification | null;
}

export interface RegexVerification {
  result: RegexProposalCheck;
  snapshot: RegexCheckSnapshot;
  attachments: MessageAttachments;
}

export interface PipelineSuggestion {
  candidate: {
    layers: PipelineLayer[];
    selections: AssistantSelection[];
    expectedOutput: ExpectedOutput | null;
    /** The last layer that was allowed to change; null when all were. */
    outputLayerKey: string | null;
    verification: PipelineProposalCheck | null;
  };
  context: PipelineAssistantRequest["context"];
  messageIndex: number;
  verificationSnapshot: PipelineCheckSnapshot | null;
  changes: PipelineLayerChanges;
}

export interface PipelineVerification {
  result: PipelineProposalCheck;
  snapshot: PipelineCheckSnapshot;
}

/** What a proposal does to the layers. */
export interface PipelineLayerChanges {
  /** The places of new and changed layers in the proposed list. */
  indices: number[];
  /** How many of the present layers are gone. */
  removed: number;
}

export interface AssistantState {
  usage: AssistantUsage;
  /** The ISO date and time before which nothing may be asked. */
  cooldown: string | null;
  selections: AssistantSelection[];
  messages: AssistantMessage[];
  /** Only the server looks inside; the next question sends it back. */
  conversation: unknown;
  prompt: string;
  /** The composer is to take the keyboard focus. */
  focusRequested: boolean;
  activeRequest: ActiveRequest | null;
  regex: {
    suggestion: RegexSuggestion | null;
    attachments: AttachedKeys;
    /** What was there before the proposal was applied. */
    appliedRegex: { before: RegexData } | null;
    appliedReplacement: { before: string; mode: EditorMode } | null;
    /** Places of the proposed examples that are ticked. */
    selectedTests: number[];
    selectedTestStrings: number[];
    /** The very records that were added. */
    addedTests: UnitTest[] | null;
    addedTestStrings: TestString[] | null;
  };
  pipeline: {
    suggestion: PipelineSuggestion | null;
    /** As the user chose it; null for the whole pipeline. */
    scope: PipelineScope | null;
    applied: {
      before: PipelineLayer[];
      scopeBefore: PipelineScope | null;
      scopeAfter: PipelineScope | null;
    } | null;
    expectedOutput: ExpectedOutput | null;
  };
}
