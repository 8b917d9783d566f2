/*
 * Draws a slider with one thumb for a number and two for a pair, along with a row of ticks. The
 * caller keeps the value: a move reaches `onValueChange`, and the thumbs follow when a new `value`
 * comes back. The shape of `value` decides how the thumbs are named, which ticks are marked, and
 * whether tick texts stand in the open or in tooltips. Without `tickValues` the ticks come from
 * `spreadTicks`, which gives none for a count below two.
 */
import { Slider as SliderPrimitive } from "@base-ui/react/slider";
import { t } from "@sievelab/translations";
import { joinClasses } from "../class-names.ts";
import { Tooltip } from "../tooltips/tooltip.tsx";
import styles from "./slider.module.css";
import { spreadTicks } from "./slider-ticks.ts";

/** One value, or the two ends of a range. */
type SliderValue = number | readonly [low: number, high: number];

interface SliderProps<Value extends SliderValue> {
  ariaLabel: string;
  className?: string;
  disabled?: boolean;
  /** Writes the values at the ticks and over a thumb that is dragged. */
  formatTick?: (value: number) => string;
  getAriaValueText?: (value: number) => string;
  max: number;
  min: number;
  onValueChange: (value: Value) => void;
  step?: number;
  /** Spreads this many ticks evenly; `tickValues` names them one by one. */
  tickCount?: number;
  tickValues?: readonly number[];
  value: Value;
}

/** Chooses a number, or a range of them, by how far it lies along a line. */
export function Slider<Value extends SliderValue>({
  ariaLabel,
  className,
  disabled,
  formatTick = String,
  getAriaValueText,
  max,
  min,
  onValueChange,
  step = 1,
  tickCount,
  tickValues = spreadTicks({ min, max, step }, tickCount),
  value,
}: SliderProps<Value>) {
  const isRange = typeof value !== "number";
  // A single value counts as a span that begins at `min`: with min 0 and value 4, the ticks from 0
  // to 4 are marked as in range.
  const [low, high] = isRange ? value : [min, value];
  // One thumb is drawn for each name, and the names double as keys. With a range `ariaLabel` moves
  // to the slider as a whole, since the two thumbs need names that tell them apart.
  const thumbNames = isRange ? [t("Range start"), t("Range end")] : [ariaLabel];

  // A tick stands at its share of the way: with min 0.5 and max 10, tick 5.25 lies at 4.75 / 9.5 =
  // 50%. Equal bounds would divide by zero, so they give 0%. A tick out of range gets `undefined`,
  // which leaves the attribute out, where `false` would be written as text.
  return (
    <SliderPrimitive.Root<SliderValue>
      aria-label={isRange ? ariaLabel : undefined}
      className={joinClasses(styles.slider, className)}
      disabled={disabled}
      max={max}
      min={min}
      step={step}
      value={value}
      // As many numbers as it was given.
      onValueChange={(next) => onValueChange(next as Value)}
    >
      <SliderPrimitive.Control className={styles.control}>
        <SliderPrimitive.Track className={styles.track}>
          <SliderPrimitive.Indicator className={styles.indicator} />
          {thumbNames.map((name, index) => (
            <SliderPrimitive.Thumb
              key={name}
              index={index}
              aria-label={name}
              className={styles.thumb}
              getAriaValueText={getAriaValueText && ((_, number) => getAriaValueText(number))}
              render={({ children, ...thumb }, { dragging, activeThumbIndex, values }) => (
                <div {...thumb}>
                  {children}
                  {dragging && activeThumbIndex === index && (
                    <span className={styles.bubble} data-theme="dark" aria-hidden="true">
                      {formatTick(values[index] ?? min)}
                    </span>
                  )}
                </div>
              )}
            />
          ))}
        </SliderPrimitive.Track>
      </SliderPrimitive.Control>
      {tickValues.length > 0 && (
        <div className={styles.ticks} aria-hidden="true">
          {tickValues.map((tick) => (
            <Tooltip key={tick} text={formatTick(tick)} disabled={!isRange}>
              <span
                className={styles.tick}
                style={{ left: `${max > min ? ((tick - min) / (max - min)) * 100 : 0}%` }}
                data-in-range={(tick >= low && tick <= high) || undefined}
              >
                {!isRange && formatTick(tick)}
              </span>
            </Tooltip>
          ))}
        </div>
      )}
    </SliderPrimitive.Root>
  );
}
