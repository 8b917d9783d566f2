/*
 * Builds one set of sender checks from the window and the account session and hands it to all
 * three registrations, so that they can judge a sender by the same rules.
 */
import { type NotificationServices, registerNotifications } from "./notifications.ts";
import { type RequestServices, registerRequests } from "./requests.ts";
import { createSenderChecks } from "./senders.ts";
import { registerSynchronousMessages } from "./synchronous.ts";

/** Installs everything that pages can tell or ask the shell. */
export function registerMessages(services: RequestServices & NotificationServices): void {
  const senders = createSenderChecks(services.workspace, services.accounts);
  registerRequests(services, senders);
  registerSynchronousMessages(services, senders);
  registerNotifications(services, senders);
}
