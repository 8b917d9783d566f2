const rgbaByColor = new Map<string, Uint8ClampedArray>();

/** The colour as the screen mixes it, from 0 to 255. */
function toRgba(color: string): Uint8ClampedArray {
  let rgba = rgbaByColor.get(color);
  if (!rgba) {
    const context = new OffscreenCanvas(1, 1).getContext("2d")!;
    context.fillStyle = color;
    context.fillRect(0, 0, 1, 1);
    rgba = context.getImageData(0, 0, 1, 1).data;
    rgbaByColor.set(color, rgba);
  }
  return rgba;
}

/**
 * Blocks too narrow to be told apart, mixed: each column of pixels gets the mean colour of what lies in it.
 * So half a million blocks become one image, which is one pixel high.
 */
export function createPixelColumns(width: number, colors: readonly string[]) {
  const count = Math.ceil(width * devicePixelRatio);
  const fills = colors.map(toRgba);
  /** Red, green, blue and the covered share of each column. */
  const sums = new Float32Array(4 * count);
  let isEmpty = true;
  return {
    /** `color` is a place in the list of colours. */
    add(left: number, right: number, color: number): void {
      isEmpty = false;
      const fill = fills[color]!;
      const from = Math.max(0, left * devicePixelRatio);
      const to = Math.min(count, right * devicePixelRatio);
      for (let column = Math.floor(from); column < to; column++) {
        const share = Math.min(to, column + 1) - Math.max(from, column);
        sums[4 * column]! += share * fill[0]!;
        sums[4 * column + 1]! += share * fill[1]!;
        sums[4 * column + 2]! += share * fill[2]!;
        sums[4 * column + 3]! += share;
      }
    },
    toImage(): OffscreenCanvas | null {
      if (isEmpty) return null;
      const pixels = new ImageData(count, 1);
      for (let at = 0; at < sums.length; at += 4) {
        const share = sums[at + 3]!;
        if (share === 0) continue;
        for (let part = 0; part < 3; part++) pixels.data[at + part] = sums[at + part]! / share;
        pixels.data[at + 3] = 255 * share;
      }
      const image = new OffscreenCanvas(count, 1);
      image.getContext("2d")!.putImageData(pixels, 0, 0);
      return image;
    },
  };
}

/** Stretches an image of columns to its width, and to a height. */
export function paintColumns(
  context: CanvasRenderingContext2D,
  image: OffscreenCanvas | null,
  y: number,
  height: number,
): void {
  if (!image) return;
  context.imageSmoothingEnabled = false;
  context.drawImage(image, 0, y, image.width / devicePixelRatio, height);
}
