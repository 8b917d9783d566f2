/** The start page of the documentation. */
export const DOCS_HOME_URL = "https://docs.sievelab.example/";

/** Opens a new mail to the makers. */
export const FEEDBACK_MAIL_URL = "mailto:feedback@sievelab.example";

/**
 * Whether an address of the makers leads anywhere. Those under ".example" only keep the place of a
 * site or mailbox that does not exist yet; nothing that would open them is offered.
 */
export function hasRealHost(address: string): boolean {
  const { protocol, hostname, pathname } = new URL(address);
  return !(protocol === "mailto:" ? pathname : hostname).endsWith(".example");
}
