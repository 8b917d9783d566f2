/** The weight of each panel in its column; one without a weight counts as 1. */
export type PanelWeights = Readonly<Record<string, number>>;

const gutter = " var(--panel-gap) ";

/** Joins the rows of panels, with a row for the gutter between every two. */
function joinTracks(tracks: readonly string[]): string {
  return tracks.join(gutter);
}

/** The rows of a column; `fitFirstPanel` leaves the first one to its content. */
export function getPanelTracks(
  keys: readonly string[],
  weights: PanelWeights,
  fitFirstPanel: boolean,
): string {
  const flexible = fitFirstPanel ? keys.slice(1) : keys;
  const least = Math.min(...flexible.map((key) => weights[key] ?? 1));
  // Fractions below 1 in sum would leave room unused, so the lightest panel gets a whole one.
  const tracks = flexible.map(
    (key) => `minmax(var(--panel-minimum), ${(weights[key] ?? 1) / least}fr)`,
  );
  return joinTracks(fitFirstPanel ? ["var(--content-track)", ...tracks] : tracks);
}

/** A panel with its height in CSS pixels. */
export type MeasuredPanel = readonly [key: string, height: number];

/** The rows while the panel at `index` and the next one share their height anew; the others keep theirs. */
export function getDragTracks(panels: readonly MeasuredPanel[], index: number): string {
  return joinTracks(
    panels.map(([, height], panel) => {
      if (panel === index) return "var(--drag-track)";
      if (panel === index + 1) return "calc(var(--drag-pair-height) - var(--drag-track))";
      return `${height}px`;
    }),
  );
}

/** The weights that keep the panels as high as they are, with the same sum as before. */
export function getWeights(panels: readonly MeasuredPanel[], weights: PanelWeights): PanelWeights {
  const height = panels.reduce((sum, panel) => sum + panel[1], 0);
  if (height === 0) return {};
  const weight = panels.reduce((sum, [key]) => sum + (weights[key] ?? 1), 0);
  return Object.fromEntries(panels.map(([key, own]) => [key, (own / height) * weight]));
}
