/** How much a question to the assistant may carry, and its answer; lengths in UTF-16 code units. */
export const ASSISTANT_LIMITS = {
  promptLength: 2000,
  pipelineLayers: 12,
  /** Of the name of a selection. */
  nameLength: 120,
  regexLength: 4000,
  substitutionLength: 4000,
  /** Of all attachments together. */
  attachmentCharacters: 32_000,
  testStringCount: 8,
  selectionCount: 8,
  /** Of unit tests. */
  testCount: 12,
  testDescriptionLength: 200,
  verificationReasonLength: 300,
  verificationExcerptLength: 200,
  /** Of an answer, as the conversation keeps it. */
  messageLength: 6000,
  /** Of what is told about the last proposal. */
  summaryLength: 4000,
  /** Earlier messages that the model still sees. */
  recentMessages: 6,
  /** In milliseconds. */
  timeoutMs: 315_000,
} as const;
