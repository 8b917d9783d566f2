/**
 * Tells whether the page itself is just taking the focus, and not the user or the host giving it: a dialog
 * that closes late returns the focus to its button, and the browser then takes it from the page in use.
 */
export function watchOwnFocus(): () => boolean {
  const { focus } = HTMLElement.prototype;
  let isTaking = false;
  HTMLElement.prototype.focus = function (options) {
    isTaking = !document.hasFocus();
    focus.call(this, options);
    isTaking = false;
  };
  return () => isTaking;
}
