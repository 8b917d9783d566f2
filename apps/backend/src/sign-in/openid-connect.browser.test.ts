import { once } from "node:events";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { serve } from "@hono/node-server";
import Provider from "oidc-provider";
import { chromium } from "playwright-core";
import { expect, inject, test, vi } from "vitest";
import { createBackend } from "../backend.ts";
import { openDatabase } from "../database/open-database.ts";
import { createSecret, hashSecret } from "../secrets.ts";
import { signInWithOpenId } from "./openid-connect.ts";

test("signs in through the browser at an OpenID provider", async () => {
  // The provider of the test says much about itself.
  for (const method of ["info", "warn"] as const) vi.spyOn(console, method).mockReturnValue();
  const fetch = (request: Request) => backend.fetch(request);
  const server = serve({ fetch, hostname: "127.0.0.1", port: 0 });
  const openIdServer = createServer().listen(0, "127.0.0.1");
  const addresses = [server, openIdServer].map(async (listening) => {
    await once(listening, "listening");
    return `http://127.0.0.1:${(listening.address() as AddressInfo).port}`;
  });
  const [origin = "", issuer = ""] = await Promise.all(addresses);
  const client = { client_id: "lab", client_secret: "test" };
  const provider = new Provider(issuer, {
    clients: [{ ...client, redirect_uris: [`${origin}/oauth/callback`] }],
    claims: { openid: ["sub"], profile: ["name"], email: ["email"] },
    findAccount: (_, sub) => ({ accountId: sub, claims: () => ({ sub, name: "Anna Example" }) }),
  });
  openIdServer.on("request", provider.callback());
  const signIn = signInWithOpenId({ origin, issuer, clientId: "lab", clientSecret: "test" });
  const database = await openDatabase(":memory:");
  const backend = createBackend(database, "sievelab", signIn);

  const browser = await chromium.connect(inject("browserEndpoint"));
  const page = await browser.newPage();
  const verifier = createSecret();
  const query = `state=${createSecret()}&code_challenge=${hashSecret(verifier)}`;
  await page.goto(`${origin}/oauth/desktop/authorize?${query}`);
  await page.getByPlaceholder("Enter any login").fill("anna");
  await page.getByPlaceholder("and password").fill("any");
  await page.getByRole("button").click();
  await page.getByRole("button", { name: "Continue" }).click();
  const link = new URL((await page.getByRole("link").getAttribute("href")) ?? "");
  // Another browser cannot finish this sign-in, whatever it has overheard.
  expect((await backend.request("/oauth/callback?code=overheard")).status).toBe(400);
  await browser.close();

  const code = { code: link.searchParams.get("code"), code_verifier: verifier };
  const exchange = { method: "POST", body: JSON.stringify(code) };
  const session = await backend.request("/oauth/desktop/session", exchange);
  const headers = { cookie: session.headers.get("set-cookie") ?? "" };
  const answer = await (await backend.request("/api/session", { headers })).json();
  expect(answer.user).toMatchObject({ accountName: "Anna Example", signedIn: true });

  for (const listening of [openIdServer, server]) listening.close();
  await database.destroy();
});
