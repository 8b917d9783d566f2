import { ASSISTANT_LIMITS } from "@sievelab/shared";
import { HTTPException } from "hono/http-exception";
import type { Database } from "../database/tables.ts";
import { createSecret } from "../secrets.ts";
import type { ChatMessage } from "./chat-model.ts";

/** In milliseconds: a day. */
const LIFETIME = 86_400_000;

/** Gives what was said before; nobody reads the conversation of somebody else. */
export async function readConversation(
  database: Database,
  userId: number,
  id: string | null,
): Promise<ChatMessage[]> {
  if (id === null) return [];
  const conversation = await database
    .selectFrom("conversations")
    .select("messages")
    .where("id", "=", id)
    .where("userId", "=", userId)
    .where("expiresAt", ">", Date.now())
    .executeTakeFirst();
  if (!conversation) throw new HTTPException(400, { message: "This conversation has ended" });
  return JSON.parse(conversation.messages);
}

/**
 * Keeps what the next question has to know, and gives its name. Each answer has a record of its own:
 * one that never reaches the page leaves the conversation as the page knows it.
 */
export async function keepConversation(
  database: Database,
  userId: number,
  messages: readonly ChatMessage[],
): Promise<string> {
  const now = Date.now();
  await database.deleteFrom("conversations").where("expiresAt", "<", now).execute();
  const kept = messages.slice(-ASSISTANT_LIMITS.recentMessages).map(({ role, content }) => ({
    role,
    content: content.slice(0, ASSISTANT_LIMITS.messageLength),
  }));
  const id = createSecret();
  const record = { id, userId, messages: JSON.stringify(kept), expiresAt: now + LIFETIME };
  await database.insertInto("conversations").values(record).execute();
  return id;
}
