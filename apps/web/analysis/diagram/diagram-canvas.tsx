/*
 * Draws a diagram whose places and paths have been worked out beforehand; nothing is measured
 * here. The canvas puts the pattern, its definitions and the selection into one group, and each
 * layout draws itself and then its children by recursion. Pointing at a label hands the node's
 * marker to the explanation, and leaving it clears the marker again.
 */
import { type CSSProperties, memo, type Ref } from "react";
import { hoverExplanationMarker, useClearExplanationHover } from "../../explanation/index.ts";
import { joinClasses } from "../../ui/index.ts";
import styles from "./diagram.module.css";
import type { Bounds, DiagramDrawing, DiagramLayout } from "./node-geometry.ts";

interface DiagramCanvasProps {
  drawing: DiagramDrawing;
  /**
   * Null draws no outline.
   */
  selection: Bounds | null;
  /**
   * Receives the group around all the shapes, not the svg element.
   */
  drawingRef?: Ref<SVGGElement>;
}

/** The drawing itself; the camera moves the element, so that nothing is drawn anew. */
export function DiagramCanvas({ drawing, selection, drawingRef }: DiagramCanvasProps) {
  // Pattern and definitions are layouts of one kind and are drawn alike. Only the pattern has
  // endpoints, and these are shifted by its own place.
  const { pattern, definitions, endpoints, width, height } = drawing;
  useClearExplanationHover();
  return (
    <svg className={styles.drawing} width={width} height={height} aria-hidden="true">
      <g ref={drawingRef}>
        <g className={styles.track} transform={`translate(${pattern.x} ${pattern.y})`}>
          {endpoints.map(({ x, y, radius, track }) => (
            <g key={x}>
              <path d={track} />
              <circle cx={x} cy={y} r={radius} />
            </g>
          ))}
        </g>
        {[pattern, ...definitions].map((layout) => (
          <DiagramNodeView key={`${layout.x} ${layout.y}`} layout={layout} />
        ))}
        {selection && <Outline bounds={selection} className={styles.selection} />}
      </g>
    </svg>
  );
}

/**
 * A path is drawn from its own origin and has to be moved into place, whereas a rectangle takes
 * its place directly. The radius matters only for the rectangle.
 */
function Outline({ bounds, className }: { bounds: Bounds; className?: string }) {
  const { x, y, width, height, radius, path } = bounds;
  return path ? (
    <path d={path} transform={`translate(${x} ${y})`} className={className} />
  ) : (
    <rect {...{ x, y, width, height, className }} rx={radius} />
  );
}

/**
 * Undefined leaves the attribute out for what stays at the origin.
 */
const translate = ({ x, y }: { x: number; y: number }) =>
  x || y ? `translate(${x} ${y})` : undefined;

/**
 * The memo compares the layout by identity: a layout kept from the last drawing skips its whole
 * subtree, so a changed one must be a new object. The groups are nested, which makes places
 * relative to the parent: a child at 10 within a parent at 40 appears at 50.
 */
const DiagramNodeView = memo(function DiagramNodeView({ layout }: { layout: DiagramLayout }) {
  // The area that answers to the pointer is the label's path if there is one, else the header,
  // else a rectangle as wide as the frame or the label.
  const { node, frame, header, label, text, tracks, decoration, captions, typography } = layout;
  // A node without a tone takes its class from its kind.
  const tone = "tone" in node && node.tone ? node.tone : node.kind;
  const toneClass = styles[tone];
  // The key is the child's place, so two siblings must not share one.
  const children = layout.children.map((child) => (
    <DiagramNodeView key={`${child.x} ${child.y}`} layout={child} />
  ));
  // A repeat of at most zero turns, such as `a{0}`, still shows its content, but in a group with a
  // style of its own.
  const isSkipped = node.kind === "repeat" && node.maximum === 0;
  const style: CSSProperties = { fontSize: typography.fontSize };
  // SVG paints in document order. With a header, the frame is therefore drawn twice: its
  // background first, beneath tracks and children, and its outline last, so that the header's fill
  // does not cover it.
  return (
    <g
      className={joinClasses(styles.node, node.info?.colors)}
      transform={translate(layout)}
      style={style}
    >
      {header && frame && <Outline bounds={frame} className={styles.frameBackground} />}
      {tracks.map(({ path, dashed }) => (
        <path
          key={path}
          d={path}
          className={styles.track}
          strokeDasharray={dashed ? "4 4" : undefined}
        />
      ))}
      {(node.info || node.label) && (
        <g
          transform={translate(label)}
          className={node.info ? styles.label : undefined}
          data-diagram-id={node.info?.tokenIds[0]}
          onPointerEnter={() => node.info && hoverExplanationMarker(node.info.marker)}
          onPointerLeave={() => hoverExplanationMarker(null)}
        >
          {label.path ? (
            <path d={label.path} className={styles.trackHitArea} />
          ) : header ? (
            <path d={header} className={joinClasses(styles.hitArea, styles.header)} />
          ) : (
            <rect
              width={frame?.width ?? label.width}
              height={label.height}
              rx={label.radius}
              className={
                node.kind === "atom" ? joinClasses(styles.atom, toneClass) : styles.hitArea
              }
            />
          )}
          {text.lines.map((line, index) => (
            <text
              // biome-ignore lint/suspicious/noArrayIndexKey: the lines never move
              key={index}
              x={text.x}
              y={text.y + index * typography.lineHeight}
              textAnchor={text.anchor}
              className={styles.labelText}
            >
              {line}
            </text>
          ))}
        </g>
      )}
      {decoration && <path d={decoration} className={joinClasses(styles.marker, toneClass)} />}
      {captions.map(({ x, y, lines }) => (
        <text key={y} x={x} y={y} className={styles.caption}>
          {lines.join(" ")}
        </text>
      ))}
      {isSkipped ? <g className={styles.skipped}>{children}</g> : children}
      {header && frame && (
        <Outline bounds={frame} className={joinClasses(styles.frame, toneClass)} />
      )}
    </g>
  );
});
