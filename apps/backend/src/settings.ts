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
  requireDatabaseAddress(databaseAddress);
  const signInPages = signInWithOpenId({
    origin: readWebAddress("SIEVELAB_ORIGIN", origin).origin,
    issuer: readWebAddress("SIEVELAB_OPENID_ISSUER", issuer).href,
    clientId,
    clientSecret,
  });
  return { trialFile: null, databaseAddress, signInPages, hostname, port };
}

function readWebAddress(name: string, address: string): URL {
  if (/^https?:/.test(address) && URL.canParse(address)) return new URL(address);
  throw new Error(`${name} must be an address such as https://regex.example.org, not ${address}`);
}

/** The address holds a password: no message may repeat it. */
function requireDatabaseAddress(address: string): void {
  if (!address.startsWith("postgres")) return;
  // Without a host it means this computer, which only the database's own reader understands.
  const isReadable = URL.canParse(address.replace("@/", "@localhost/"));
  // What stands behind a "#" is no part of an address.
  if (isReadable && !address.includes("#")) return;
  throw new Error(
    "SIEVELAB_DATABASE cannot be read. In its password # is written %23, / is %2F, and % is %25.",
  );
}
