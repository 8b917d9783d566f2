import {
  isNewerContent,
  renewContent,
  type WorkspaceContent,
  workspaceContentSchema,
} from "@sievelab/schemas";
import { HTTPException } from "hono/http-exception";
import { readInput } from "../requests.ts";

/** Takes what a window sends to be kept, also an older one. What only a newer server knows is answered with 501. */
export function readContent(sent: Record<string, unknown>): WorkspaceContent {
  if (isNewerContent(sent)) {
    throw new HTTPException(501, { message: "The server is older than what is to be saved" });
  }
  return readInput(workspaceContentSchema, renewContent(sent));
}
