import type { RegexAssistantReply, RegexAssistantRequest } from "@sievelab/schemas";
import { isSameRegex, type RootState } from "../../store/index.ts";
import { summarizeRegexCheck } from "../checks/check-summary.ts";
import type {
  AssistantState,
  MessageAttachments,
  RegexCandidate,
  RegexMode,
  RegexSuggestion,
} from "../state/assistant-records.ts";

/** The last proposal, with how it did on the examples that the service knows. */
function getLatestCandidate({ regex }: AssistantState) {
  if (!regex.suggestion) return null;
  const { candidate, verification } = regex.suggestion;
  if (!verification) return candidate;
  const { result, attachments } = verification;
  const [tests, testStrings] = [attachments.tests, attachments.testStrings];
  if (tests.length + testStrings.length === 0) return candidate;
  return {
    ...candidate,
    verification: summarizeRegexCheck(result, attachments),
    verificationContext: {
      tests: tests.map(({ attachment }) => attachment),
      testStrings: testStrings.map(({ attachment }) => attachment),
    },
  };
}

interface RegexQuestion extends RegexAssistantRequest {
  latestCandidate: RegexCandidate | null;
}

export function createRegexQuestion(
  { regexEditor, workspace }: RootState,
  assistant: AssistantState,
  attachments: MessageAttachments,
): RegexQuestion {
  const { regex, flags, flavor, delimiter, substString, extractionString } = regexEditor;
  const { editorMode } = workspace;
  return {
    prompt: assistant.prompt,
    selections: attachments.selections,
    conversation: assistant.conversation,
    latestCandidate: getLatestCandidate(assistant),
    context: {
      ...{ regex, flags, flavor, delimiter },
      operation: editorMode === "text-pipeline" ? "match" : editorMode,
      substitution: substString,
      extraction: extractionString,
      tests: attachments.tests.map(({ attachment }) => attachment),
      testStrings: attachments.testStrings.map(({ attachment }) => attachment),
    },
  };
}

interface Templates {
  operation: RegexMode;
  substitution: string;
  extraction: string;
}

/** Leaves out the template that is not in use: the user does not see it. */
const keepShownTemplate = <Part extends Templates>(part: Part): Part => ({
  ...part,
  substitution: part.operation === "substitution" ? part.substitution : "",
  extraction: part.operation === "extraction" ? part.extraction : "",
});

/** What of a question leaves the page. */
export const withoutHiddenTemplates = (question: RegexQuestion): RegexAssistantRequest => ({
  ...question,
  latestCandidate: question.latestCandidate && keepShownTemplate(question.latestCandidate),
  context: keepShownTemplate(question.context),
});

/** Tells whether an answer proposes anything that can be tried. */
export const proposesRegex = ({ regex, flags, replacement }: RegexAssistantReply) =>
  [regex, flags, replacement].some((part) => part !== undefined);

const hasTemplate = (operation: RegexMode) =>
  operation === "substitution" || operation === "extraction";

/**
 * Puts an answer's parts together with what it leaves as it is: that of the last proposal, or that of
 * the workspace where the user has gone on without it.
 */
export function createRegexSuggestion(
  reply: RegexAssistantReply,
  { context: { tests: _, testStrings: __, ...context } }: RegexAssistantRequest,
  assistant: AssistantState,
): RegexSuggestion | null {
  const { tests, testStrings, replacement } = reply;
  if (!proposesRegex(reply) && tests.length + testStrings.length === 0) return null;
  const last = assistant.regex.suggestion;
  // Its parts are applied one by one.
  const known = last ? [last.context, last.candidate] : [];
  const base = last && known.some((it) => isSameRegex(it, context)) ? last.candidate : context;
  const wanted = reply.operation ?? base.operation;
  // Nothing else could show a replacement.
  const operation = replacement && !hasTemplate(wanted) ? "substitution" : wanted;
  const chooseTemplate = (name: "substitution" | "extraction") => {
    if (operation !== name) return context[name];
    const isOwn = known.every((it) => it[name] !== context[name]);
    return replacement ?? (isOwn ? context : base)[name];
  };
  const candidate: RegexCandidate = {
    operation,
    regex: reply.regex ?? base.regex,
    flags: reply.flags ?? base.flags,
    flavor: context.flavor,
    delimiter: context.delimiter,
    substitution: chooseTemplate("substitution"),
    extraction: chooseTemplate("extraction"),
    examples: { tests, testStrings },
  };
  return {
    candidate,
    context,
    messageIndex: assistant.messages.length + 1,
    changes: {
      regex: candidate.regex !== context.regex || candidate.flags !== context.flags,
      replacement:
        hasTemplate(operation) &&
        (candidate[operation] !== context[operation] || operation !== context.operation),
    },
    verification: null,
  };
}
