import { chmodSync, writeFileSync } from "node:fs";
import { userInfo } from "node:os";
import { join } from "node:path";
import type { Frame, Locator } from "playwright-core";

/** Stands for the program of the desktop's keyring. */
const secretTool = `#!/bin/sh
case "$1" in
  store) cat > "$0.key" ;;
  lookup) [ -e "$0.key" ] || exit 1; cat "$0.key" ;;
esac
`;

/** Puts a keyring into a folder, and gives the environment in which the application finds it. */
export function addKeyring(folder: string): Record<string, string> {
  writeFileSync(join(folder, "secret-tool"), secretTool);
  chmodSync(join(folder, "secret-tool"), 0o700);
  return { PATH: `${folder}:${process.env.PATH}` };
}

/** Signs in to the application's own backend; gives the button of the account. */
export async function signIn(page: Frame): Promise<Locator> {
  await page.getByRole("button", { name: "Account" }).click();
  await page.getByRole("menuitem", { name: "Sign in" }).click();
  const account = page.getByRole("button", { name: userInfo().username });
  await account.waitFor();
  return account;
}
