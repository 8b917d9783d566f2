import type { MatchPayload, MatchWorkerOptions, MatchWorkerResult } from "@sievelab/engines";
import type { RegexFlavor } from "@sievelab/regex-parser";
import {
  WorkerClient,
  type WorkerRunOptions,
  type WorkerRunOutcome,
} from "@sievelab/worker-client";

/** A worker client for the flavour of the latest request; another flavour ends the worker before. */
export class FlavorWorkerClient<Payload, Options extends { flavor: RegexFlavor }, Result> {
  readonly #createClient: (flavor: RegexFlavor) => WorkerClient<Payload, Options, Result>;
  #current: { flavor: RegexFlavor; client: WorkerClient<Payload, Options, Result> } | undefined;

  constructor(createClient = createEngineClient<Payload, Options, Result>) {
    this.#createClient = createClient;
  }

  run(payload: Payload, options: WorkerRunOptions<Options>): Promise<WorkerRunOutcome<Result>> {
    const { flavor } = options.workerOptions;
    if (this.#current?.flavor !== flavor) {
      this.dispose();
      this.#current = { flavor, client: this.#createClient(flavor) };
    }
    return this.#current.client.run(payload, options);
  }

  dispose(): void {
    this.#current?.client.dispose();
    this.#current = undefined;
  }
}

const createEngineClient = <Payload, Options, Result>(flavor: RegexFlavor) =>
  new WorkerClient<Payload, Options, Result>(
    () =>
      new Worker(new URL("../../../engines/worker.ts", import.meta.url), {
        type: "module",
        name: flavor,
      }),
  );

type MatchClient = WorkerClient<MatchPayload, MatchWorkerOptions, MatchWorkerResult>;

/** An engine that no run has asked for yet, and the timer that gives it up. */
let loadedAhead:
  | { flavor: RegexFlavor; client: MatchClient; timer: ReturnType<typeof setTimeout> }
  | undefined;
/** Of the latest matches, whose engine is there as a rule. */
let latestFlavor: RegexFlavor | undefined;

/** How long an engine that was loaded ahead waits for its first run, in milliseconds. */
const LONGEST_IDLE = 30_000;

/** Loads the engine that the next matches are likely to need; the slowest take half a second and more. */
export function loadEngineAhead(flavor: RegexFlavor): void {
  if (flavor === latestFlavor || flavor === loadedAhead?.flavor) return;
  giveUpLoadedClient();
  const client: MatchClient = createEngineClient(flavor);
  client.load();
  loadedAhead = { flavor, client, timer: setTimeout(giveUpLoadedClient, LONGEST_IDLE) };
}

function giveUpLoadedClient(): void {
  clearTimeout(loadedAhead?.timer);
  loadedAhead?.client.dispose();
  loadedAhead = undefined;
}

/** The client of the engine that was loaded ahead, if it is the flavour's, or a new one. */
export function takeLoadedClient(flavor: RegexFlavor): MatchClient {
  latestFlavor = flavor;
  if (loadedAhead?.flavor !== flavor) return createEngineClient(flavor);
  const { client, timer } = loadedAhead;
  clearTimeout(timer);
  loadedAhead = undefined;
  return client;
}
