/** When something was painted: milliseconds after the key press, and the time of its frame. */
interface Painting {
  delay: number;
  frame: unknown;
}

/** What came of one key press. */
export interface KeyPress {
  text?: Painting;
  matches?: Painting;
}

declare global {
  interface Window {
    keyPresses: KeyPress[];
  }
}

/** Gives the frame that shows all that the page has changed so far, once it is drawn. */
function waitForPaint(start: number): Promise<Painting> {
  return new Promise((resolve) => {
    // What is new to an observer is reported to it at the end of the next frame, or of the present one.
    const observer = new ResizeObserver(() => {
      observer.disconnect();
      const frame = document.timeline.currentTime;
      const { port1, port2 } = new MessageChannel();
      port1.onmessage = () => resolve({ delay: performance.now() - start, frame });
      port2.postMessage(null);
    });
    observer.observe(document.body);
  });
}

window.keyPresses = [];
let whenMatchesChange = () => {};

document.addEventListener(
  "keydown",
  async () => {
    const start = performance.now();
    const keyPress: KeyPress = {};
    window.keyPresses.push(keyPress);
    whenMatchesChange = async () => {
      whenMatchesChange = () => {};
      keyPress.matches = await waitForPaint(start);
    };
    keyPress.text = await waitForPaint(start);
  },
  true,
);

const { clearRect } = CanvasRenderingContext2D.prototype;
CanvasRenderingContext2D.prototype.clearRect = function (...area) {
  clearRect.apply(this, area);
  whenMatchesChange();
};
