import {
  type CSSProperties,
  type KeyboardEvent,
  type PointerEvent,
  type ReactNode,
  useState,
} from "react";
import styles from "./plot.module.css";
import { getTicks, type PlotAxis, toPercent } from "./plot-axis.ts";

interface PlotProps {
  label: string;
  x: PlotAxis;
  y: PlotAxis;
  /** A second scale, at the end of the plot. */
  endAxis?: PlotAxis;
  children: ReactNode;
  /** The values on the x axis, ascending, of which a card can tell more. */
  stops: readonly number[];
  /** Draws the card of a stop. */
  renderReading: (index: number) => ReactNode;
}

const steps: Record<string, (stop: number, last: number) => number> = {
  ArrowLeft: (stop) => stop - 1,
  ArrowRight: (stop) => stop + 1,
  Home: () => 0,
  End: (_, last) => last,
};

/** The frame of a chart: grid, scales, and a card for the place that pointer or arrow keys point at. */
export function Plot({ label, x, y, endAxis, children, stops, renderReading }: PlotProps) {
  const [stop, setStop] = useState<number | null>(null);
  const last = stops.length - 1;
  const shown = stop !== null && stop <= last ? stop : null;
  const place = shown === null ? 0 : toPercent(stops[shown]!, x);

  function followPointer({ clientX, currentTarget }: PointerEvent) {
    const { left, width } = currentTarget.getBoundingClientRect();
    const value = x.from + ((clientX - left) / width) * (x.to - x.from);
    const next = stops.findIndex((each) => each >= value);
    const isPreviousNearer = next > 0 && value - stops[next - 1]! < stops[next]! - value;
    if (last >= 0) setStop(next === -1 ? last : next - Number(isPreviousNearer));
  }

  function followKey(event: KeyboardEvent) {
    const step = steps[event.key];
    if (!step || last < 0) return;
    event.preventDefault();
    setStop(Math.min(Math.max(step(shown ?? -1, last), 0), last));
  }

  return (
    <div className={styles.plot} data-two-scales={endAxis && ""}>
      <span className={styles.yLabel}>{y.label}</span>
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset holds controls, this one a picture */}
      <div
        className={styles.area}
        role="group"
        aria-label={label}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys read the chart out
        tabIndex={0}
        onKeyDown={followKey}
        onBlur={() => setStop(null)}
        onPointerMove={followPointer}
        onPointerLeave={() => setStop(null)}
      >
        {getTicks(y).map((value) => (
          <span key={value} className={styles.yTick} style={{ bottom: `${toPercent(value, y)}%` }}>
            <span>{y.format(value)}</span>
          </span>
        ))}
        {endAxis &&
          getTicks(endAxis).map((value) => (
            <span
              key={value}
              className={styles.endTick}
              style={{ bottom: `${toPercent(value, endAxis)}%` }}
            >
              {endAxis.format(value)}
            </span>
          ))}
        {getTicks(x).map((value) => (
          <span key={value} className={styles.xTick} style={{ left: `${toPercent(value, x)}%` }}>
            {x.format(value)}
          </span>
        ))}
        {children}
        {shown !== null && (
          <div
            className={styles.reading}
            style={{ "--place": `${place}%` } as CSSProperties}
            data-side={place > 50 ? "left" : "right"}
            role="status"
          >
            {renderReading(shown)}
          </div>
        )}
      </div>
      {endAxis && <span className={styles.endLabel}>{endAxis.label}</span>}
      <span className={styles.xLabel}>{x.label}</span>
    </div>
  );
}

/** Holds the curves of a plot. Its box of 100 by 100 is stretched to the plot, but not the lines' width. */
export function PlotCurves({ children }: { children: ReactNode }) {
  return (
    <svg className={styles.curves} viewBox="0 0 100 100" preserveAspectRatio="none" aria-hidden>
      {children}
    </svg>
  );
}

/** A bar that stands on the x axis; place and size are in percent of the plot. */
export function PlotBar({ left, width, height }: { left: number; width: number; height: number }) {
  return (
    <span
      className={styles.bar}
      style={{ left: `${left}%`, width: `${width}%`, height: `${height}%` }}
    />
  );
}
