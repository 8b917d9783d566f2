/** Made anew for each emission and shared by its listeners. */
export interface AppEvent {
  hasStoppedPropagation: boolean;
  /** Keeps the listeners that were added earlier from hearing of this emission. */
  stopPropagation(): void;
}

/** Which arguments an event has is for whoever types the emitter to say; none has more than two. */
type Listener = (event: AppEvent, first: never, second: never) => void;

interface Entry {
  /** What was handed in, and by which it is found again. */
  listener: Listener;
  /** What is called: the listener itself, or a function that ends after one call. */
  call: Listener;
}

function assertFunction(listener: unknown): void {
  if (typeof listener !== "function") throw new TypeError("listener must be a function");
}

/** Tells listeners of named events, the newest listener first. */
export class AppEventEmitter {
  // The lists are replaced, never changed: an emission goes on with the one that it began with.
  #entries = new Map<string, readonly Entry[]>();
  #warned = new Set<string>();
  #maxListeners = 500;

  /** Sets how many listeners an event may have before a leak is reported. */
  setMaxListeners(count: number): this {
    if (typeof count !== "number" || !(count >= 0)) {
      throw new TypeError("n must be a positive number");
    }
    this.#maxListeners = count;
    return this;
  }

  /** Runs the listeners before it returns; false when there is none. */
  emit(name: string, ...args: [first?: unknown, second?: unknown]): boolean {
    const entries = this.#entries.get(name);
    if (!entries) return false;
    const event: AppEvent = {
      hasStoppedPropagation: false,
      stopPropagation() {
        event.hasStoppedPropagation = true;
      },
    };
    for (const { call } of entries.toReversed()) {
      call(event, ...(args as [never, never]));
      if (event.hasStoppedPropagation) break;
    }
    return true;
  }

  addListener(name: string, listener: Listener): this {
    assertFunction(listener);
    return this.#add(name, { listener, call: listener });
  }

  /** Listens to the next emission only. */
  once(name: string, listener: Listener): this {
    assertFunction(listener);
    let isDone = false;
    const call: Listener = (...args) => {
      // An emission that began before this one may still come here.
      if (isDone) return;
      isDone = true;
      this.removeListener(name, call);
      listener(...args);
    };
    return this.#add(name, { listener, call });
  }

  /** Takes the newest registration of the listener away, be it for one emission or for all. */
  removeListener(name: string, listener: Listener): this {
    assertFunction(listener);
    const entries = this.#entries.get(name) ?? [];
    const index = entries.findLastIndex(
      (entry) => entry.listener === listener || entry.call === listener,
    );
    if (index === -1) return this;
    if (entries.length > 1) {
      this.#entries.set(name, entries.toSpliced(index, 1));
    } else {
      this.#entries.delete(name);
      this.#warned.delete(name);
    }
    this.emit("removeListener", name, listener);
    return this;
  }

  /** Adds one listener, or one for each name of a record. */
  on(names: string | Record<string, Listener>, listener?: Listener): this {
    if (typeof names === "string") return this.addListener(names, listener!);
    for (const [name, each] of Object.entries(names)) this.addListener(name, each);
    return this;
  }

  /** Takes away what `on` added with the same arguments. */
  off(names: string | Record<string, Listener>, listener?: Listener): this {
    if (typeof names === "string") return this.removeListener(names, listener!);
    for (const [name, each] of Object.entries(names)) this.removeListener(name, each);
    return this;
  }

  /** Takes every listener away: those of one event, or all. */
  removeAllListeners(name?: string): this {
    if (name !== undefined) {
      const entries = this.#entries.get(name) ?? [];
      for (const { call } of entries.toReversed()) this.removeListener(name, call);
      return this;
    }
    for (const each of this.#entries.keys()) {
      if (each !== "removeListener") this.removeAllListeners(each);
    }
    // Last, because its listeners hear of all the others.
    return this.removeAllListeners("removeListener");
  }

  listenerCount(name: string): number {
    return this.#entries.get(name)?.length ?? 0;
  }

  #add(name: string, entry: Entry): this {
    const entries = this.#entries.get(name) ?? [];
    if (entries.some(({ call }) => call === entry.call)) {
      const fault = entries.length > 1 ? "added multiple times" : "already added";
      console.error(`Listener for ${name} ${fault}. Name: '${entry.listener.name}'`);
      return this;
    }
    const count = entries.length + 1;
    this.#entries.set(name, [...entries, entry]);
    if (count > this.#maxListeners && !this.#warned.has(name)) {
      this.#warned.add(name);
      console.error(
        `Possible EventEmitter memory leak detected. ${count} listeners added. ` +
          "Use setMaxListeners() to increase limit.",
      );
    }
    return this;
  }
}
