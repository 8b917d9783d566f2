import { useEffect, useRef } from "react";

/** The value when the component was last drawn; `initial` the first time. */
export function usePrevious<Value, Initial = Value>(
  value: Value,
  initial: Initial,
): Value | Initial {
  const previous = useRef<Value | Initial>(initial);
  useEffect(() => {
    previous.current = value;
  });
  return previous.current;
}
