import { vi } from "vitest";

const AnyRequest = Request;

/** Answers what a page asks, whose addresses are relative to its own, in a test that has no page. */
export function answerRequests(answer: (request: Request) => Response | Promise<Response>): void {
  vi.stubGlobal(
    "Request",
    class extends AnyRequest {
      constructor(input: string | Request, options?: RequestInit) {
        const isAddress = typeof input === "string";
        super(isAddress ? new URL(input, "http://tab-1.localhost") : input, options);
      }
    },
  );
  vi.stubGlobal("fetch", answer);
}
