import { TRACE_OUTCOMES } from "../trace/trace-segments.ts";

/** Sizes in pixels, colours and fonts, as a canvas takes them. */
export interface FlamegraphTheme {
  padding: number;
  /** Between two rows. */
  gap: number;
  radius: number;
  /** With the gap. */
  rowHeight: number;
  /** Of the strip with all attempts. */
  overviewHeight: number;
  /** From the upper edge of that strip to the first row. */
  gridTop: number;
  /** By the number of the outcome. */
  fills: string[];
  text: string;
  dimmed: string;
  border: string;
  action: string;
  backtrack: string;
  codeFont: string;
  headingFont: string;
  axisFont: string;
  /** Of one character in the code font. */
  characterWidth: number;
}

/** Reads the styles of the chart's element, which follow the page's theme and text size. */
export function getFlamegraphTheme(host: HTMLElement): FlamegraphTheme {
  const style = getComputedStyle(host);
  const read = (name: string) => style.getPropertyValue(name).trim();
  const readSize = (name: string) => Number.parseFloat(read(name));
  const padding = readSize("--padding-medium");
  const gap = readSize("--padding-small");
  const fontSize = Number.parseFloat(style.fontSize);
  const overviewHeight = readSize("--trace-overview-height");
  const codeFont = `${style.fontSize} ${read("--font-code")}`;
  const ruler = new OffscreenCanvas(1, 1).getContext("2d")!;
  ruler.font = codeFont;
  return {
    padding,
    gap,
    radius: readSize("--radius-small"),
    rowHeight: Number.parseFloat(style.lineHeight) + 2 * padding + gap,
    overviewHeight,
    gridTop: overviewHeight + readSize("--padding-largest") + fontSize + 2 * padding,
    fills: TRACE_OUTCOMES.map((outcome) => read(`--trace-${outcome}`)),
    text: read("--color-text"),
    dimmed: read("--color-text-dimmed"),
    border: read("--color-line-control"),
    action: read("--color-primary-action-blue"),
    backtrack: read("--color-secondary-orange"),
    codeFont,
    headingFont: `600 ${style.fontSize} ${read("--font-text")}`,
    axisFont: `${style.fontSize} ${read("--font-text")}`,
    characterWidth: ruler.measureText("0").width,
  };
}
