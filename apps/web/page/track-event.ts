/**
 * Marks the points at which usage could be counted, such as "editor.selected". Nothing is recorded, and
 * nothing is sent.
 */
export function trackEvent(_name: string, _properties?: Record<string, unknown>): void {}
