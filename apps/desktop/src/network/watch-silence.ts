/** How long a server may be silent, in milliseconds. */
const SILENCE_LIMIT = 15_000;

/**
 * The slowest line that a long text may go up, in bytes a millisecond. How far it has come nobody tells:
 * the system takes all of it at once.
 */
const SLOWEST_LINE = 8;

/**
 * Ends a request when its server is silent for too long. As long as an answer still comes, however slowly,
 * it goes on. `patience` is for a server that has to think, and `length` that of what is sent, in bytes.
 */
export function watchSilence(length: number, patience = SILENCE_LIMIT) {
  const ending = new AbortController();
  let timer: NodeJS.Timeout;
  function wait(time: number): void {
    clearTimeout(timer);
    const reason = new DOMException("It does not answer.", "TimeoutError");
    timer = setTimeout(() => ending.abort(reason), time).unref();
  }
  const stop = () => clearTimeout(timer);
  wait(patience + length / SLOWEST_LINE);
  return {
    signal: ending.signal,
    stop,
    /** Passes an answer's body on while it comes. */
    follow: (body: ReadableStream<Uint8Array>) => {
      wait(SILENCE_LIMIT);
      return body.pipeThrough(
        new TransformStream<Uint8Array, Uint8Array>({
          transform(part, controller) {
            wait(SILENCE_LIMIT);
            controller.enqueue(part);
          },
          flush: stop,
        }),
      );
    },
  };
}
