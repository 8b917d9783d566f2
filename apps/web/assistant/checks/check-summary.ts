/*
 * Condenses a finished check into counts and shortened failure reasons, naming each example by its
 * place among the attachments, from 1, instead of by key. Attachments find their results through
 * sourceKey, so results of unattached examples drop out.
 */
import { ASSISTANT_LIMITS } from "@sievelab/shared";
import type { MessageAttachments } from "../state/assistant-records.ts";
import type { RegexProposalCheck } from "./check-records.ts";

/**
 * What the service hears of a check: how the examples did that were attached to the question. Nothing
 * tells of those that the user kept to themselves.
 */
export function summarizeRegexCheck(
  { status, tests, testStrings }: RegexProposalCheck,
  attachments: Pick<MessageAttachments, "tests" | "testStrings">,
) {
  // A check that broke off may have left tests without a run, and the subtraction below would
  // count those as passed.
  if (status !== "complete") return { status, tests: null, testStrings: null };
  const failures = attachments.tests.flatMap(({ sourceKey }, index) => {
    const failure = tests.failures.find(({ key }) => key === sourceKey);
    const reason = failure?.reason.slice(0, ASSISTANT_LIMITS.verificationReasonLength);
    return reason === undefined ? [] : [{ index: index + 1, reason }];
  });
  // With three attached strings of which the second has no result, indexes 1 and 3 remain, checked
  // is 2 and total 3.
  const results = attachments.testStrings.flatMap(({ sourceKey }, index) => {
    const result = testStrings.results.find(({ key }) => key === sourceKey);
    return result ? [{ index: index + 1, count: result.count }] : [];
  });
  const total = attachments.tests.length;
  return {
    status,
    tests:
      total > 0
        ? { passed: total - failures.length, failed: failures.length, total, failures }
        : null,
    testStrings:
      attachments.testStrings.length > 0
        ? {
            kind: testStrings.kind,
            checked: results.length,
            total: attachments.testStrings.length,
            results,
          }
        : null,
  };
}
