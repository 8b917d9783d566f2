import type { AccountAccess, SignInPhase } from "@sievelab/schemas";

/** Nobody is signed in: this version of the application has no accounts yet. */
export class AccountSession {
  readonly access: AccountAccess = { account: null, allowAnonymousAssistantUsage: false };
  readonly signInPhase: SignInPhase = null;
  /** The account is being changed. */
  readonly clearing: boolean = false;
  readonly canSignOut: boolean = false;

  get canOpenEditor(): boolean {
    return !this.clearing;
  }

  async signIn(): Promise<boolean> {
    throw new Error("This version of SieveLab has no accounts yet.");
  }

  /** An answer of the browser that belongs to no sign-in is ignored. */
  async finishSignIn(_url: URL): Promise<void> {}

  cancelSignIn(): void {}

  async signOut(): Promise<void> {}

  async connectToServer(_address: string): Promise<void> {
    throw new Error("This version of SieveLab cannot change its server yet.");
  }
}
