/** Something that reports events; `on` returns the operation that removes the listener. */
export interface EventSource<Events> {
  on<Name extends keyof Events>(name: Name, listener: (event: Events[Name]) => void): () => void;
}

/** An event whose usual consequence does not happen when a listener cancels it at once. */
export interface Cancellable {
  cancel(): void;
}
