import { useEffect, useRef, useState } from "react";
import { appEvents, getDesktopRuntime } from "../../state/index.ts";
import { ToastViewport } from "../../ui/index.ts";
import styles from "./shell-header.module.css";

/** The header of the window, with the tabs of the open workspaces. */
export function ShellPage() {
  const runtime = getDesktopRuntime();
  const [model, setModel] = useState(runtime.bootstrap.model);
  const header = useRef<HTMLElement>(null);
  useEffect(() => runtime.onTabModel(setModel), [runtime]);
  useEffect(() => {
    void runtime.startWorkspaces().finally(() => appEvents.emit("initialView:ready"));
    const update = () => runtime.setShellLayout(header.current!.offsetHeight, "workspace");
    appEvents.on("splash:hidden", update);
    return () => void appEvents.off("splash:hidden", update);
  }, [runtime]);
  return (
    <>
      <header ref={header} className={styles.header}>
        {model.tabs.map(({ id, viewKey }) => (
          <button
            key={id}
            type="button"
            className={styles.tab}
            aria-pressed={id === model.activeId}
            onClick={() => void runtime.selectWorkspace(id)}
          >
            {viewKey}
          </button>
        ))}
      </header>
      <ToastViewport />
    </>
  );
}
