import { Toast } from "@base-ui/react/toast";
import { t } from "@sievelab/translations";
import { X } from "lucide-react";
import { Children, Fragment, type ReactNode } from "react";
import { IconButton } from "../buttons/icon-button.tsx";
import { type Tone, ToneIcon } from "../notices/tone-icon.tsx";
import styles from "./toasts.module.css";

/** How long a notice stays that says nothing else. */
const DEFAULT_TIMEOUT_MS = 4000;

/** What the manager's record of a notice holds beyond the primitive's own fields. */
export interface ToastData {
  actions?: ReactNode;
  showCloseButton?: boolean;
  allowSwipeDismiss?: boolean;
}

interface ToastProviderProps {
  /** The page's one manager, through which code outside components shows notices. */
  manager?: ReturnType<typeof Toast.createToastManager>;
  children: ReactNode;
}

/** Keeps the notices of the page for everything within. */
export function ToastProvider({ manager, children }: ToastProviderProps) {
  return (
    <Toast.Provider
      toastManager={manager}
      timeout={DEFAULT_TIMEOUT_MS}
      // All of them are shown: a notice that waits behind others may be gone before it is read.
      limit={Number.POSITIVE_INFINITY}
    >
      {children}
    </Toast.Provider>
  );
}

const tones: Record<string, Tone> = { success: "success", warning: "warning", error: "error" };

function ToastCard({ toast }: { toast: Toast.Root.ToastObject<ToastData> }) {
  const { actions, showCloseButton = true, allowSwipeDismiss = true } = toast.data ?? {};
  const tone = tones[toast.type ?? ""] ?? "info";
  return (
    <Toast.Root
      toast={toast}
      className={styles.toast}
      swipeDirection={allowSwipeDismiss ? undefined : []}
      data-tone={tone}
      data-persistent={toast.timeout === 0 || undefined}
    >
      <ToneIcon tone={tone} />
      <Toast.Content className={styles.content}>
        {toast.title ? (
          <>
            <Toast.Title className={styles.title} />
            <Toast.Description render={<div />} />
          </>
        ) : (
          // The message is then also what the notice is called.
          <Toast.Title render={<div />}>{toast.description}</Toast.Title>
        )}
        {actions}
      </Toast.Content>
      {showCloseButton && (
        <Toast.Close
          aria-label={t("Dismiss")}
          render={<IconButton variant="ghost" icon={X} className={styles.close} />}
        />
      )}
    </Toast.Root>
  );
}

/** Draws the open notices; each page has one. */
export function ToastViewport() {
  const { toasts } = Toast.useToastManager<ToastData>();
  return (
    <Toast.Portal>
      <Toast.Viewport aria-label={t("Notifications")} className={styles.viewport}>
        {toasts.map((toast) => (
          <ToastCard key={toast.id} toast={toast} />
        ))}
      </Toast.Viewport>
    </Toast.Portal>
  );
}

/** The controls of a notice in one row. */
export function ToastActions({ children }: { children?: ReactNode }) {
  const actions = Children.toArray(children);
  if (actions.length === 0) return null;
  return (
    <div className={styles.actions}>
      {actions.map((action, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the actions of one notice never move
        <Fragment key={index}>
          {index > 0 && <span aria-hidden="true">·</span>}
          {action}
        </Fragment>
      ))}
    </div>
  );
}
