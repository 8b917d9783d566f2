/**
 * Marks the points at which usage would be counted, such as "editor.selected". Other builds fill it in;
 * in this one nothing is recorded and nothing is sent.
 */
export function trackEvent(_name: string, _properties?: Record<string, unknown>): void {}
