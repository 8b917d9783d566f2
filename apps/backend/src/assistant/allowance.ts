import type { AssistantUsage } from "@sievelab/schemas";
import { HTTPException } from "hono/http-exception";
import type { Database } from "../database/tables.ts";

/** How many answers each person gets. */
export interface Allowance {
  day: number;
  month: number;
}

/** Reads an allowance such as "50/500", the answers of a day and of a month; null for no limit. */
export function readAllowance(text: string | undefined): Allowance | null {
  if (!text) return null;
  const [, day, month] = /^([1-9]\d{0,6})\/([1-9]\d{0,6})$/.exec(text) ?? [];
  if (!day || !month) throw new Error("SIEVELAB_ASSISTANT_ALLOWANCE must look like 50/500.");
  return { day: Number(day), month: Number(month) };
}

const unlimited: AssistantUsage = {
  day: null,
  month: null,
  disabled: true,
  resetDay: null,
  resetMonth: null,
};

/** The periods that a moment belongs to, and when the next ones begin; all in UTC. */
function getPeriods(now: Date) {
  const [year, month] = [now.getUTCFullYear(), now.getUTCMonth()];
  const date = now.toISOString();
  return {
    day: date.slice(0, 10),
    month: date.slice(0, 7),
    resetDay: new Date(Date.UTC(year, month, now.getUTCDate() + 1)).toISOString(),
    resetMonth: new Date(Date.UTC(year, month + 1, 1)).toISOString(),
  };
}

/** Tells how much of the allowance a person has used. */
export async function getUsage(
  database: Database,
  allowance: Allowance | null,
  userId: number,
  now = new Date(),
): Promise<AssistantUsage> {
  if (!allowance) return unlimited;
  const { day, month, resetDay, resetMonth } = getPeriods(now);
  const counts = await database
    .selectFrom("assistantUsage")
    .select(["period", "used"])
    .where("userId", "=", userId)
    .where("period", "in", [day, month])
    .execute();
  const getPercent = (period: string, limit: number) => {
    const used = counts.find((count) => count.period === period)?.used ?? 0;
    return Math.min(100, Math.floor((100 * used) / limit));
  };
  return {
    day: getPercent(day, allowance.day),
    month: getPercent(month, allowance.month),
    disabled: false,
    resetDay,
    resetMonth,
  };
}

/** Refuses a question of somebody who has used up the allowance, and says when there is a new one. */
export function requireAllowance({ day, month, resetDay, resetMonth }: AssistantUsage): void {
  const reset = month === 100 ? resetMonth : day === 100 ? resetDay : null;
  if (!reset) return;
  const headers = { "retry-after": new Date(reset).toUTCString() };
  throw new HTTPException(429, { res: new Response(null, { status: 429, headers }) });
}

/** Counts one answer. */
export async function countAnswer(
  database: Database,
  userId: number,
  now = new Date(),
): Promise<void> {
  const { day, month } = getPeriods(now);
  await database
    .insertInto("assistantUsage")
    .values([day, month].map((period) => ({ userId, period, used: 1 })))
    .onConflict((counted) =>
      counted
        .columns(["userId", "period"])
        .doUpdateSet((row) => ({ used: row("assistantUsage.used", "+", 1) })),
    )
    .execute();
}
