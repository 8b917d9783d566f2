/** The field or editable element that an event is meant for; also one that is read-only. */
export function findTextField(event: Event): HTMLElement | null {
  const target = event.composedPath()[0];
  if (!(target instanceof HTMLElement)) return null;
  const field = target.closest<HTMLInputElement | HTMLTextAreaElement>("input, textarea");
  if (field) return isTextField(field) ? field : null;
  return target.isContentEditable ? target : null;
}

function isTextField(field: HTMLInputElement | HTMLTextAreaElement): boolean {
  return (
    field instanceof HTMLTextAreaElement ||
    /^(text|search|url|tel|email|password|number)$/.test(field.type)
  );
}
