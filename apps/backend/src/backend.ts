import { STATUS_CODES } from "node:http";
import { type Context, Hono } from "hono";
import { bodyLimit } from "hono/body-limit";
import { HTTPException } from "hono/http-exception";
import { routePath } from "hono/route";
import type { ContentfulStatusCode } from "hono/utils/http-status";
import { addAccount } from "./account/account.ts";
import { type AssistantSettings, addAssistant } from "./assistant/assistant.ts";
import { addBacktracking } from "./backtracking/backtracking.ts";
import type { Database } from "./database/tables.ts";
import { addLibrary } from "./library/library.ts";
import { addLinks } from "./links/links.ts";
import { showError } from "./links/page.ts";
import { addQuiz } from "./quiz/quiz.ts";
import type { Backend } from "./requests.ts";
import { addDesktopSignIn, type SignInPages } from "./sign-in/desktop-sign-in.ts";
import { findUser } from "./sign-in/sessions.ts";
import { PoolBusyError } from "./threads/thread-pool.ts";
import { addWorkspaces } from "./workspaces/workspaces.ts";

/** In bytes. */
const LARGEST_BODY = 5 * 2 ** 20;

/** The whole server as a function from request to answer; where requests come from is not its matter. */
export function createBackend(
  database: Database,
  desktopScheme: string,
  signInPages: SignInPages,
  assistant: AssistantSettings = { askModel: null, allowance: null },
): Backend {
  const backend: Backend = new Hono();
  answerErrors(backend);
  backend.use(
    bodyLimit({
      maxSize: LARGEST_BODY,
      onError: () => {
        throw new HTTPException(413);
      },
    }),
  );
  backend.use("/api/*", async (context, next) => {
    context.set("user", await findUser(database, context));
    context.header("cache-control", "no-store");
    await next();
  });
  addDesktopSignIn(backend, database, desktopScheme, signInPages);
  addWorkspaces(backend, database);
  addAccount(backend, database);
  addLibrary(backend, database);
  addQuiz(backend, database);
  addBacktracking(backend);
  addAssistant(backend, database, assistant);
  addLinks(backend, database, desktopScheme);
  return backend;
}

/** Answers whatever is thrown with its status and reason; what nobody expected is only logged. */
export function answerErrors(backend: Backend): void {
  backend.notFound((context) => answerError(context, 404));
  backend.onError((error, context) => {
    if (error instanceof HTTPException) {
      const retryAfter = error.res?.headers.get("retry-after");
      if (retryAfter) context.header("retry-after", retryAfter);
      return answerError(context, error.status as ContentfulStatusCode, error.message);
    }
    if (error instanceof PoolBusyError) return answerError(context, 503);
    // The route, not the address; the stack, not the whole error: those can hold secrets.
    console.error(context.req.method, routePath(context), error.stack);
    // A request that fails says only here whether it was the name, the certificate or the connection.
    if (error.cause instanceof Error) console.error("The cause:", error.cause.message);
    if (isOutage(error)) return answerError(context, 503);
    return answerError(context, isStorageError(error) ? 507 : 500);
  });
}

/** Tells whether the database cannot be reached, or ends or starts just now. */
function isOutage(error: Error): boolean {
  const { syscall = "", code = "" } = { ...error } as { syscall?: string; code?: string };
  return (
    ["connect", "getaddrinfo"].includes(syscall) ||
    /^(EPIPE|ECONNRESET|ETIMEDOUT|08...|57P0.|53300)$/.test(code) ||
    /^Connection terminated|connection error/.test(error.message)
  );
}

/** Tells whether the database finds no room, or may not write. */
const isStorageError = (error: Error) =>
  "code" in error && /^(SQLITE_(FULL|READONLY|IOERR|CANTOPEN)|53100$)/.test(String(error.code));

function answerError(context: Context, status: ContentfulStatusCode, reason?: string) {
  const isBrowser = context.req.header("accept")?.includes("text/html");
  if (isBrowser) return showError(context, status);
  return context.json({ error: reason || STATUS_CODES[status] }, status);
}
