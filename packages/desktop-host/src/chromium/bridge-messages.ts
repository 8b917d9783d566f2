import * as v from "valibot";

/**
 * What a page sends to the host. It may have been taken over by somebody else's script, so whatever
 * does not have one of these forms goes no further.
 */

const address = v.string();
const values = v.array(v.unknown());
const position = v.pipe(v.number(), v.finite());
const keyPress = v.object({
  key: v.string(),
  ctrl: v.boolean(),
  alt: v.boolean(),
  shift: v.boolean(),
  meta: v.boolean(),
  composing: v.boolean(),
});

const key = v.object({
  press: keyPress,
  code: v.string(),
  keyCode: v.number(),
  text: v.string(),
  time: v.number(),
});

const place = v.object({ x: position, y: position });

/** A click that had to wait for the keys before it. */
const heldClick = v.object({
  start: place,
  end: place,
  button: v.picklist(["left", "middle", "right"]),
  /** Which one it is of clicks that follow one another quickly. */
  count: v.number(),
  /** As the browser's protocol adds them up. */
  modifiers: v.number(),
});

export type HeldClick = v.InferOutput<typeof heldClick>;

/** More files than anybody drops on purpose; the host asks the page for each by itself. */
const MAX_DROPPED_FILES = 1000;

const contextMenu = v.object({
  /** Inside the page, in its own pixels. */
  x: position,
  y: position,
  linkAddress: address,
  selectionText: v.string(),
  isEditable: v.boolean(),
  can: v.object({
    cut: v.boolean(),
    copy: v.boolean(),
    paste: v.boolean(),
    selectAll: v.boolean(),
  }),
});

const bridgeMessageSchema = v.variant("type", [
  v.object({ type: v.literal("request"), id: v.number(), channel: v.string(), values }),
  v.object({ type: v.literal("send"), channel: v.string(), values }),
  /** A key of the shared storage; a null value removes it, a null key removes them all. */
  v.object({
    type: v.literal("store"),
    key: v.nullable(v.string()),
    value: v.nullable(v.string()),
  }),
  v.object({
    type: v.literal("history"),
    change: v.picklist(["push", "replace"]),
    state: v.unknown(),
  }),
  v.object({ type: v.literal("historyStep"), offset: v.pipe(v.number(), v.integer()) }),
  v.object({ type: v.literal("navigate"), address }),
  v.object({ type: v.literal("download"), address }),
  v.object({ type: v.literal("openWindow"), address, frameName: v.string() }),
  v.object({ type: v.literal("closeTooltip") }),
  v.object({ type: v.literal("key"), press: keyPress, handled: v.boolean() }),
  v.object({ type: v.literal("heldKey"), key }),
  /** What a key has copied that had to wait. */
  v.object({ type: v.literal("copied"), text: v.string() }),
  v.object({ type: v.literal("clickHeld"), id: v.number(), time: v.number() }),
  v.object({ type: v.literal("wantKeys"), passed: v.number(), offer: v.number() }),
  v.object({ type: v.literal("rightButton") }),
  v.object({
    type: v.literal("filesDropped"),
    count: v.pipe(v.number(), v.integer(), v.minValue(0), v.maxValue(MAX_DROPPED_FILES)),
  }),
  v.object({ type: v.literal("contextMenu"), request: contextMenu }),
  v.object({ type: v.literal("focus"), isTaken: v.boolean() }),
  v.object({ type: v.literal("blur") }),
]);

export type BridgeMessage = v.InferOutput<typeof bridgeMessageSchema>;

/** What a page asks for synchronously. */
const synchronousRequestSchema = v.variant("type", [
  v.object({ type: v.literal("start") }),
  v.object({ type: v.literal("openTooltip"), frameName: v.string() }),
  v.object({ type: v.literal("message"), channel: v.string(), values }),
]);

export type SynchronousRequest = v.InferOutput<typeof synchronousRequestSchema>;

export const readBridgeMessage = (text: string) => read(bridgeMessageSchema, text);
export const readSynchronousRequest = (text: string) => read(synchronousRequestSchema, text);

/** Null when there is none any more. */
export const checkHeldClick = (value: unknown) => (v.is(heldClick, value) ? value : null);

/** Null for what is no message of the kind. */
function read<Schema extends v.GenericSchema>(
  schema: Schema,
  text: string,
): v.InferOutput<Schema> | null {
  try {
    const value: unknown = JSON.parse(text);
    return v.is(schema, value) ? value : null;
  } catch {
    return null;
  }
}
