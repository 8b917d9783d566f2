import type { Subscribe } from "@sievelab/schemas";
import { useEffect, useState } from "react";

/** The newest value of a subscription to the shell, which starts with the value of the bootstrap. */
export function usePushedValue<Value>(subscribe: Subscribe<Value>, initial: Value): Value {
  const [value, setValue] = useState(initial);
  useEffect(() => subscribe((pushed) => setValue(() => pushed)), [subscribe]);
  return value;
}
