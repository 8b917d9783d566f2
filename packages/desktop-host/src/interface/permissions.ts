import type { HostPage } from "./pages.ts";

/** What pages may do beyond showing themselves. */
export interface HostPermissions {
  /** Decides about every permission that a page may ask for; without a rule all are denied. */
  setRule(rule: (request: PermissionRequest) => boolean): void;
}

/** What a page asks for. */
export interface PermissionRequest {
  page: HostPage | null;
  /** The permission's name, such as "clipboard-sanitized-write" or "notifications". */
  permission: string;
  isMainFrame: boolean;
  /** The address that asks. */
  address: string;
}
