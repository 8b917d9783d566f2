import { expect, test } from "vitest";
import { createSecret } from "../secrets.ts";
import { describeOnEachDatabase } from "../test-support/test-server.ts";

describeOnEachDatabase((server) => {
  const exchange = async (code: object) =>
    (await server.nobody.ask("POST", "/oauth/desktop/session", code)).status;

  test("a sign-in code works once, in time, and only with its verifier", async () => {
    const right = await server.getCode("anna");
    expect([await exchange(right), await exchange(right)]).toEqual([200, 400]);

    const stolen = { ...(await server.getCode("anna")), code_verifier: createSecret() };
    expect(await exchange(stolen)).toBe(400);

    const old = await server.getCode("anna");
    await server.database
      .updateTable("signInCodes")
      .set({ expiresAt: Date.now() - 1 })
      .execute();
    expect(await exchange(old)).toBe(400);
  });

  test("a session tells who is signed in until it is ended", async () => {
    const anna = await server.signIn("anna");
    const again = await server.signIn("anna");
    const { user } = await anna.read("GET", "/api/session");
    expect(user).toMatchObject({ accountName: "anna", avatarLabel: "A", signedIn: true });
    expect((await again.read("GET", "/api/session")).user.userId).toBe(user.userId);

    await anna.ask("DELETE", "/api/session");
    expect((await anna.read("GET", "/api/session")).user).toMatchObject({
      userId: null,
      signedIn: false,
    });
    expect((await again.read("GET", "/api/session")).user.signedIn).toBe(true);
  });
});
