import type { BridgeHost } from "@sievelab/desktop-host";
import type { Subscribe } from "@sievelab/schemas";

/**
 * The bridge is the one place where the pages' types meet the shell's messages: what the shell
 * sends on a channel has the form that `DesktopRuntime` gives the member of that channel.
 */
export function subscribe<Value>(host: BridgeHost, channel: string): Subscribe<Value> {
  return (listener) => host.listen(channel, (value) => listener(value as Value));
}

/** Hears the channel from now on and calls each new listener at once with the newest value. */
export function subscribeLatest<Value>(
  host: BridgeHost,
  channel: string,
  initial: Value,
): Subscribe<Value> {
  const listeners = new Set<{ listener: (value: Value) => void }>();
  let latest = initial;
  subscribe<Value>(
    host,
    channel,
  )((value) => {
    latest = value;
    for (const { listener } of [...listeners]) listener(value);
  });
  return (listener) => {
    // An entry of its own, so that one function added twice is also removed one at a time.
    const entry = { listener };
    listeners.add(entry);
    listener(latest);
    return () => void listeners.delete(entry);
  };
}
