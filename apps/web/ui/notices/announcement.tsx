import { useEffect, useEffectEvent, useState } from "react";
import styles from "./announcement.module.css";

/** In milliseconds. */
const PAUSE = 1500;

interface AnnouncementProps<Value> {
  /** What is told of, whenever it has changed. */
  value: Value;
  /** Empty for what is not worth a word. */
  describe: (value: Value) => string;
}

/**
 * Has a screen reader tell of what changed elsewhere in the page. It waits for a pause: whoever types
 * hears the letters, and not what each of them did.
 */
export function Announcement<Value>({ value, describe }: AnnouncementProps<Value>) {
  const [text, setText] = useState("");
  const announce = useEffectEvent(() => setText(describe(value)));

  // biome-ignore lint/correctness/useExhaustiveDependencies: each value is told of
  useEffect(() => {
    const listening = new AbortController();
    let timer: ReturnType<typeof setTimeout>;
    function wait() {
      clearTimeout(timer);
      timer = setTimeout(() => {
        listening.abort();
        announce();
      }, PAUSE);
    }
    wait();
    document.addEventListener("keydown", wait, { capture: true, signal: listening.signal });
    return () => {
      listening.abort();
      clearTimeout(timer);
    };
  }, [value]);

  return (
    <span role="status" className={styles.hidden}>
      {text}
    </span>
  );
}
