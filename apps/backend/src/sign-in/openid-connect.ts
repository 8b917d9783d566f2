import { deleteCookie, getCookie, setCookie } from "hono/cookie";
import { HTTPException } from "hono/http-exception";
import * as openid from "openid-client";
import { readDesktopRequest, type SignInPages } from "./desktop-sign-in.ts";
import { showSignedIn } from "./signed-in-page.ts";

export interface OpenIdSettings {
  /** This server's public address, without a path. */
  origin: string;
  issuer: string;
  clientId: string;
  clientSecret: string;
}

/** Holds what belongs to a sign-in while its user is at the provider: no other browser can finish it. */
const COOKIE = "sievelab-sign-in";

/** Lets an OpenID provider say who somebody is. */
export function signInWithOpenId(settings: OpenIdSettings): SignInPages {
  const { origin, issuer, clientId, clientSecret } = settings;
  const redirectUri = `${origin}/oauth/callback`;
  const rules = { path: "/oauth", httpOnly: true, secure: true, sameSite: "Lax" } as const;
  // Only a provider on this very machine may do without encryption.
  const isLocal = issuer.startsWith("http://127.0.0.1:");
  const options = isLocal ? { execute: [openid.allowInsecureRequests] } : undefined;
  /** Asked anew each time, so that a server starts without its provider. */
  const findProvider = () =>
    openid.discovery(new URL(issuer), clientId, clientSecret, undefined, options);

  return (backend, finish) => {
    backend.get("/oauth/desktop/authorize", async (context) => {
      const request = readDesktopRequest(context);
      const verifier = openid.randomPKCECodeVerifier();
      const checks = { state: openid.randomState(), nonce: openid.randomNonce() };
      const address = openid.buildAuthorizationUrl(await findProvider(), {
        ...checks,
        redirect_uri: redirectUri,
        scope: "openid profile email",
        code_challenge: await openid.calculatePKCECodeChallenge(verifier),
        code_challenge_method: "S256",
      });
      setCookie(context, COOKIE, JSON.stringify({ request, verifier, ...checks }), rules);
      return context.redirect(address.href);
    });

    backend.get("/oauth/callback", async (context) => {
      const kept = getCookie(context, COOKIE);
      if (!kept) throw new HTTPException(400, { message: "Start the sign-in again" });
      deleteCookie(context, COOKIE, rules);
      const { request, verifier, state, nonce } = JSON.parse(kept);
      // The public address, which a proxy in front of this server may have changed.
      const answer = new URL(new URL(context.req.url).search, redirectUri);
      if (answer.searchParams.has("error")) return context.redirect(await finish(request, null));
      const provider = await findProvider();
      const tokens = await openid.authorizationCodeGrant(provider, answer, {
        expectedState: state,
        expectedNonce: nonce,
        pkceCodeVerifier: verifier,
        idTokenExpected: true,
      });
      const subject = tokens.claims()?.sub ?? "";
      // Only the subject is sure to be in the token itself.
      const person = await openid.fetchUserInfo(provider, tokens.access_token, subject);
      const { name = null, email = null } = person;
      const link = await finish(request, { provider: issuer, subject, name, email });
      return showSignedIn(context, link);
    });
  };
}
