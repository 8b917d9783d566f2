import { expect, test } from "vitest";
import { readSettings } from "./settings.ts";

const team = {
  SIEVELAB_ORIGIN: "https://regex.example.org",
  SIEVELAB_DATABASE: "postgres://localhost/sievelab",
  SIEVELAB_OPENID_ISSUER: "https://login.example.org",
  SIEVELAB_OPENID_CLIENT_ID: "sievelab",
  SIEVELAB_OPENID_CLIENT_SECRET: "secret",
};

test("a server that lets anybody in answers its own computer only", () => {
  expect(readSettings({})).toMatchObject({ hostname: "127.0.0.1", port: 8080 });
  expect(readSettings({}).trialFile).not.toBeNull();
  expect(() => readSettings({ SIEVELAB_HOST: "0.0.0.0" })).toThrow("not 0.0.0.0");
});

test("a team's server has all settings or does not start", () => {
  const settings = readSettings({ ...team, SIEVELAB_HOST: "0.0.0.0", SIEVELAB_PORT: "80" });
  expect(settings).toMatchObject({ trialFile: null, hostname: "0.0.0.0", port: 80 });
  expect(() => readSettings({ ...team, SIEVELAB_OPENID_ISSUER: "" })).toThrow(
    "These settings are missing: SIEVELAB_OPENID_ISSUER",
  );
});

test.each([
  ["SIEVELAB_ORIGIN", "regex.example.org"],
  ["SIEVELAB_ORIGIN", "regex.example.org:443"],
  ["SIEVELAB_OPENID_ISSUER", "login.example.org"],
  ["SIEVELAB_DATABASE", "postgres://sievelab:a#b@localhost/sievelab"],
  ["SIEVELAB_DATABASE", "postgres://sievelab:1#b@localhost/sievelab"],
])("a wrong %s is told by its name: %s", (name, value) => {
  expect(() => readSettings({ ...team, [name]: value })).toThrow(name);
});
