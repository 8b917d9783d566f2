import { Toast } from "@base-ui/react/toast";
import { type ReactNode, useMemo } from "react";
import type { ToastData } from "../ui/index.ts";

/** What a short notice to the user may have beside its message. */
export interface ToastOptions extends ToastData {
  /** An open notice with the same id is changed into this one. */
  id?: string;
  type?: "info" | "success" | "warning" | "error";
  title?: ReactNode;
  /** When it closes by itself, in milliseconds; 0 leaves that to the user. */
  timeout?: number;
  /** Called once, whatever closes it. */
  onClose?: () => void;
}

/** The page's notices. For its `ToastProvider`; everybody else calls `showToast` or `useToast`. */
export const toastManager = Toast.createToastManager<ToastData>();

/** Makes the manager's record of a notice, by which one that is open can be changed. */
export function createToastOptions(
  message: ReactNode,
  { actions, showCloseButton, allowSwipeDismiss, ...options }: ToastOptions = {},
) {
  return {
    ...options,
    description: message,
    data: { actions, showCloseButton, allowSwipeDismiss },
  };
}

/**
 * Shows a notice from code outside components, and gives its id. Before the page's first effects have
 * run nobody draws it: components that show something at once need `useToast`.
 */
export function showToast(message: ReactNode, options?: ToastOptions): string {
  return toastManager.add(createToastOptions(message, options));
}

/** Shows, changes and closes notices from within a component. */
export function useToast(): {
  toast: (message: ReactNode, options?: ToastOptions) => string;
  /** Takes what `createToastOptions` makes. */
  updateToast: (id: string, options: ReturnType<typeof createToastOptions>) => void;
  dismissToast: (id: string) => void;
} {
  const { add, update, close } = Toast.useToastManager<ToastData>();
  return useMemo(
    () => ({
      toast: (message, options) => add(createToastOptions(message, options)),
      updateToast: update,
      dismissToast: close,
    }),
    [add, update, close],
  );
}
