/*
 * Asks Debian's own package lists, for two releases, whether the names in `systemPackages` can be
 * installed together. Without a package client or the lists, the test is skipped instead of
 * failing.
 */
import { onTestFinished, test } from "vitest";
import { findDebianAddress, openPackageClient } from "../engines/build/package-client.ts";
import { systemPackages } from "./system-packages.mjs";

/**
 * Names shared between purposes, such as `chromium`, occur here more than once.
 */
const names = Object.values(systemPackages).flatMap((packages) => packages.map(({ name }) => name));

test.for(["bookworm", "trixie"])(
  "Debian's %s has all packages that the set-up names",
  {
    timeout: 300_000,
  },
  async (release, { skip }) => {
    const address = findDebianAddress() ?? skip("This machine has no Debian package client.");
    const client = await openPackageClient(address, release, "binary").catch(() =>
      skip("The package lists cannot be fetched here."),
    );
    onTestFinished(client.close);
    // Nothing gets installed, and there is no `expect`: the test fails when this call rejects.
    await client.run(["install", "--simulate", ...names]);
  },
);
