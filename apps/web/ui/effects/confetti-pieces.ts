/** The custom properties of one falling piece, which the style sheet draws and moves it by. */
type ConfettiPiece = Record<`--confetti-${string}`, string>;

const PIECE_COUNT = 128;

const colors = [
  "--color-primary-action-blue",
  "--color-secondary-yellow",
  "--color-secondary-pink",
  "--color-secondary-green",
  "--color-secondary-orange",
];

/** Numbers from 0 up to 1 that look random and are the same each time. */
function createGenerator(seed: number): () => number {
  let state = seed;
  return () => {
    // The product stays below 2 ** 53, so it is exact.
    state = (state * 1664525 + 1013904223) % 2 ** 32;
    return state / 2 ** 32;
  };
}

/** All pieces of a burst. Every value is the next of one sequence, so the order of lines counts. */
export function createConfettiPieces(): ConfettiPiece[] {
  const draw = createGenerator(101);
  const range = (from: number, to: number) => from + draw() * (to - from);
  const whole = (value: number) => String(Math.round(value));
  const ms = (value: number) => `${whole(value)}ms`;
  const scale = (isFlat: boolean) => (isFlat ? range(0.15, 0.45).toFixed(2) : "1");

  return Array.from({ length: PIECE_COUNT }, () => {
    const isCircular = draw() < 0.18;
    const isLong = !isCircular && draw() < 0.35;
    const width = isCircular ? range(6, 9) : isLong ? range(9, 13) : range(5, 8);
    const height = isCircular ? width : isLong ? range(5, 7) : range(9, 14);
    const fall = range(1800, 2600);
    const sway = range(550, 1100);
    const flutter = range(250, 600);
    // Which way the piece turns its edge to the eye first.
    const isFlatX = draw() < 0.5;
    return {
      "--confetti-color": `var(${colors[Math.floor(draw() * colors.length)]})`,
      "--confetti-left": `${range(1, 99).toFixed(2)}%`,
      "--confetti-width": `${width.toFixed(1)}px`,
      "--confetti-height": `${height.toFixed(1)}px`,
      "--confetti-border-radius": isCircular ? "50%" : `${range(1, 3).toFixed(1)}px`,
      "--confetti-opacity": range(0.7, 1).toFixed(2),
      "--confetti-fall-duration": ms(fall),
      "--confetti-fall-delay": ms(range(0, 450)),
      "--confetti-sway-left": `${whole(-range(4, 17))}px`,
      "--confetti-sway-right": `${whole(range(4, 17))}px`,
      "--confetti-sway-duration": ms(sway),
      "--confetti-sway-delay": ms(-range(0, 2 * sway)),
      "--confetti-flutter-duration": ms(flutter),
      "--confetti-flutter-delay": ms(-range(0, 2 * flutter)),
      "--confetti-rotation-a": `${whole(range(-50, -10))}deg`,
      "--confetti-rotation-b": `${whole(range(10, 50))}deg`,
      "--confetti-scale-x-a": scale(isFlatX),
      "--confetti-scale-y-a": scale(!isFlatX),
      "--confetti-scale-x-b": scale(!isFlatX),
      "--confetti-scale-y-b": scale(isFlatX),
    };
  });
}
