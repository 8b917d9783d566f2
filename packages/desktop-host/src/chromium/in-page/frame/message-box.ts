import type { MessageBox } from "../../../desktop-host.ts";
import { closeMenu } from "./menu.ts";
import { returnFocus } from "./views.ts";

/** Shows a message over the whole window; resolves with the index of the pressed button. */
export function showMessage(message: MessageBox): Promise<number> {
  closeMenu();
  const dialog = document.createElement("dialog");
  dialog.role = "alertdialog";
  const title = document.createElement("h1");
  title.textContent = message.message;
  dialog.append(title);
  if (message.detail) {
    const detail = document.createElement("p");
    detail.textContent = message.detail;
    dialog.append(detail);
  }
  const footer = document.createElement("footer");
  dialog.append(footer);
  document.body.append(dialog);

  return new Promise((resolve) => {
    // The scripts of a view can take the focus even from beneath.
    const keepFocus = () =>
      setTimeout(() => {
        if (dialog.contains(document.activeElement)) return;
        dialog.querySelector<HTMLElement>("[autofocus]")?.focus();
      });
    const answer = (button: number) => {
      removeEventListener("blur", keepFocus);
      // Removed alone it would keep the focus from a message that lies beneath it.
      dialog.close();
      dialog.remove();
      returnFocus();
      resolve(button);
    };
    for (const [index, label] of message.buttons.entries()) {
      const button = document.createElement("button");
      button.textContent = label;
      button.autofocus = index === message.defaultButton;
      if (button.autofocus) button.className = "primary";
      button.addEventListener("click", () => answer(index));
      footer.append(button);
    }
    // A click beside the buttons takes the focus from them.
    dialog.addEventListener("keypress", ({ key, target }) => {
      if (key === "Enter" && target === dialog) answer(message.defaultButton);
    });
    if (message.cancelButton < 0) {
      // The browser closes the dialog at the second Escape, whatever becomes of its event.
      dialog.addEventListener("keydown", (event) => {
        if (event.key === "Escape") event.preventDefault();
      });
    }
    dialog.addEventListener("cancel", (event) => {
      event.preventDefault();
      answer(message.cancelButton);
    });
    dialog.showModal();
    addEventListener("blur", keepFocus);
  });
}
