import type { FetchBaseQueryError, FetchBaseQueryMeta } from "@reduxjs/toolkit/query";
import type {
  AssistantUsage,
  PipelineAssistantReply,
  PipelineAssistantRequest,
  RegexAssistantReply,
  RegexAssistantRequest,
} from "@sievelab/schemas";
import { ASSISTANT_LIMITS, isRecord } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { api } from "../../store/index.ts";

/** How long to wait after too many questions when the service does not say, in milliseconds. */
const STANDARD_COOLDOWN = 60_000;

/** The status with which the server of one person says what is wrong with their model. */
export const UNUSABLE_MODEL = 424;

/** The largest time that a date can hold. */
const LAST_DATE = 8.64e15;

/** A failed question, as the assistant shows it. */
export interface AssistantRequestError {
  status: number | string;
  /** Translated. */
  message: string;
  /** The ISO date and time before which nothing more should be asked; null for now. */
  cooldown: string | null;
}

/** What to tell the user, by the status of the failure. */
const getMessages = (): Record<number | string, string | undefined> => ({
  400: t("The assistant could not read this request. Start a new conversation."),
  401: t("Sign in to use the AI assistant."),
  403: t("You do not have access to this AI assistant."),
  413: t(
    "This conversation is too large to continue. Remove attachments or start a new conversation.",
  ),
  429: t("Too many AI requests. Try again shortly."),
  502: t("The AI service returned an invalid response. Try again."),
  503: t("The AI assistant is temporarily unavailable. Try again later."),
  504: t("The AI request timed out. Try again."),
  TIMEOUT_ERROR: t("The AI request timed out. Try again."),
  FETCH_ERROR: t("Could not reach the AI assistant. Check your connection and try again."),
});

/** Reads the header Retry-After, seconds or a date, as a time that is not past; null without one. */
export function parseRetryAfter(value: string | null, now = Date.now()): number | null {
  const text = value?.trim();
  if (!text) return null;
  const time = /^\d+(\.\d+)?$/.test(text) ? now + Number(text) * 1000 : Date.parse(text);
  return Number.isFinite(time) && time <= LAST_DATE ? Math.max(time, now) : null;
}

const readReason = (data: unknown) => (isRecord(data) ? String(data.error) : "");

function toRequestError(
  { status, data }: FetchBaseQueryError,
  meta?: FetchBaseQueryMeta,
): AssistantRequestError {
  const now = Date.now();
  const retryAfter = parseRetryAfter(meta?.response?.headers.get("retry-after") ?? null, now);
  const cooldown = retryAfter ?? (status === 429 ? now + STANDARD_COOLDOWN : null);
  return {
    status,
    message:
      status === UNUSABLE_MODEL
        ? t("The language model does not answer: {1}", readReason(data))
        : (getMessages()[status] ?? t("The AI request failed. Try again.")),
    cooldown: cooldown === null ? null : new Date(cooldown).toISOString(),
  };
}

/** Only a success is read, and what concerns the user's own settings: no other failure is meant for people. */
const responseHandler = async (response: Response) =>
  response.ok || response.status === UNUSABLE_MODEL ? response.json() : null;

/** The assistant's questions. */
export const assistantApi = api.injectEndpoints({
  endpoints: (build) => ({
    /** Null where there is no model that could answer. */
    getAssistantUsage: build.query<AssistantUsage | null, void>({
      query: () => ({ url: "/api/assistant/usage", responseHandler }),
      transformErrorResponse: toRequestError,
      providesTags: ["AssistantUsage"],
    }),

    askRegexAssistant: build.mutation<RegexAssistantReply, { body: RegexAssistantRequest }>({
      query: ({ body }) => ({
        url: "/api/assistant/regex",
        method: "POST",
        body,
        timeout: ASSISTANT_LIMITS.timeoutMs,
        responseHandler,
      }),
      transformErrorResponse: toRequestError,
    }),

    askPipelineAssistant: build.mutation<
      PipelineAssistantReply,
      { body: PipelineAssistantRequest }
    >({
      query: ({ body }) => ({
        url: "/api/assistant/pipeline",
        method: "POST",
        body,
        timeout: ASSISTANT_LIMITS.timeoutMs,
        responseHandler,
      }),
      transformErrorResponse: toRequestError,
    }),
  }),
});
