/**
 * Numbers for views, each with a site of its own. A number is used again, so that what the browser
 * keeps for a site serves the next view too, but not at once: the old view's process may still run,
 * and one that hangs would take the new view with it.
 */
export class ViewNumbers {
  readonly #taken = new Set<number>();

  take(): number {
    let number = 1;
    while (this.#taken.has(number)) number++;
    this.#taken.add(number);
    return number;
  }

  release(number: number): void {
    setTimeout(() => this.#taken.delete(number), 10_000).unref();
  }
}
