/*
 * Keeps a component informed of the usable window width, measured at the first draw and again on
 * every resize.
 */
import { useEffect, useState } from "react";
import { readCssVariable } from "./css-variables.ts";

function readViewportWidth(): number {
  const insets = ["--safe-area-inset-left", "--safe-area-inset-right"];
  // For example, 844 with insets of 47 and 47 gives 750. The variables must read as bare numbers,
  // since Number("47px") is NaN.
  return insets.reduce((width, name) => width - Number(readCssVariable(name)), window.innerWidth);
}

/** The width of the window that content can use, in CSS pixels. */
export function useViewportWidth(): number {
  const [width, setWidth] = useState(readViewportWidth);
  useEffect(() => {
    const update = () => setWidth(readViewportWidth());
    window.addEventListener("resize", update);
    return () => window.removeEventListener("resize", update);
  }, []);
  return width;
}
