import { mkdirSync } from "node:fs";
import { join } from "node:path";
import type { SignInPages } from "./sign-in/desktop-sign-in.ts";
import { signInWithOpenId } from "./sign-in/openid-connect.ts";
import { signInByName } from "./sign-in/trial-sign-in.ts";

/** What a server for a team has to know. */
const TEAM_SETTINGS = [
  "SIEVELAB_ORIGIN",
  "SIEVELAB_DATABASE",
  "SIEVELAB_OPENID_ISSUER",
  "SIEVELAB_OPENID_CLIENT_ID",
  "SIEVELAB_OPENID_CLIENT_SECRET",
] as const;

const OWN_HOSTS = ["127.0.0.1", "::1", "localhost"];

interface ServerSettings {
  /** The file of a trial, which has no other settings; null for a team's server. */
  trialFile: string | null;
  databaseAddress: string;
  signInPages: SignInPages;
  hostname: string;
  port: number;
}

/** Reads the settings from the environment; without any of a team's the server is a trial. */
export function readSettings(environment: NodeJS.ProcessEnv): ServerSettings {
  const hostname = environment.SIEVELAB_HOST || "127.0.0.1";
  const port = Number(environment.SIEVELAB_PORT || 8080);
  const missing = TEAM_SETTINGS.filter((name) => !environment[name]);
  if (missing.length === TEAM_SETTINGS.length) {
    if (!OWN_HOSTS.includes(hostname)) {
      throw new Error(
        `Without ${missing.join(", ")} anybody can sign in under any name: such a server answers this computer only, not ${hostname}.`,
      );
    }
    const folder = join(import.meta.dirname, "../../../.cache/trial");
    mkdirSync(folder, { recursive: true, mode: 0o700 });
    const trialFile = join(folder, "workspaces.db");
    const signInPages = signInByName;
    return { trialFile, databaseAddress: trialFile, signInPages, hostname, port };
  }
  if (missing.length > 0) throw new Error(`These settings are missing: ${missing.join(", ")}`);
  const [origin, databaseAddress, issuer, clientId, clientSecret] = TEAM_SETTINGS.map(
    (name) => environment[name] ?? "",
  ) as [string, string, string, string, string];
  const signInPages = signInWithOpenId({
    origin: new URL(origin).origin,
    issuer,
    clientId,
    clientSecret,
  });
  return { trialFile: null, databaseAddress, signInPages, hostname, port };
}
