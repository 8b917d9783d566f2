/*
 * Shows progress marks, labels, callouts, an empty state, failing parts and surfaces side by side,
 * each group under a titled specimen. Most of it is static markup that needs no input. Three
 * things move: an effect puts toasts up after the first render, and two buttons each set a flag
 * that mounts one more part. The two parts with loaders are created at module level, so that they
 * keep one identity across renders; created inside the component, they would be new types on each
 * render and React would mount them afresh.
 */
import { Toast } from "@base-ui/react/toast";
import { FlaskConical } from "lucide-react";
import { useEffect, useState } from "react";
import {
  Badge,
  Button,
  Callout,
  CircularProgress,
  Confetti,
  createLateComponent,
  createLazyPanel,
  EmptyState,
  MetaList,
  MetaListItem,
  NewIndicator,
  PopoverSurface,
  ProgressRing,
  Spinner,
  ToastActions,
  type ToastData,
  UsageMeter,
} from "../../../apps/web/ui/index.ts";
import styles from "../gallery.module.css";
import { Row, Specimen, Stack } from "../specimen.tsx";

/**
 * The loader only ever rejects, so its return type is written out: the body has no return from
 * which a component type could be inferred.
 */
const FailingPanel = createLazyPanel(async (): Promise<() => null> => {
  throw new Error("No such file");
});

/**
 * Counts calls of the loader below. It lives outside the component, so unmounting the page doesn't
 * set it back; only evaluating the module again does.
 */
let lateLoads = 0;
const LatePart = createLateComponent(async () => {
  lateLoads += 1;
  // The first call raises the count to 1 and rejects. A second call finds 2 and gets the
  // component, so failure and success both come from one loader, in a fixed order.
  if (lateLoads === 1) throw new Error("No such file");
  // The loader resolves to the component itself, not to a module object with a default export.
  return () => "The late part is here.";
});

export function NoticeSpecimens() {
  // The hook needs a toast provider above this component. Its type argument is what lets
  // `data.actions` below be checked.
  const toasts = Toast.useToastManager<ToastData>();
  // Nothing sets this or the next flag back to false, so a second click changes nothing and the
  // part stays mounted.
  const [celebrates, setCelebrates] = useState(false);
  const [hasLatePart, setHasLatePart] = useState(false);
  // The empty list ties this to mounting. Run after every render, it would go on adding toasts, as
  // each one added renders the users of the manager again.
  useEffect(() => {
    // A timeout of 0 keeps a toast from closing by itself, so all three stay to be looked at.
    toasts.add({ type: "success", timeout: 0, description: "Workspace link copied" });
    toasts.add({
      timeout: 0,
      title: "SieveLab was updated",
      data: {
        actions: (
          <ToastActions>
            <Button variant="text" text="View changelog" />
            <Button variant="text" text="Not now" />
          </ToastActions>
        ),
      },
    });
    toasts.add({
      type: "error",
      timeout: 0,
      description: "The current editor state is too large to fit in a URL",
    });
  }, []);
  return (
    <>
      <Specimen title="Progress">
        <Row>
          <Spinner />
          <Spinner size="small" />
          <Spinner size="tiny" />
          <ProgressRing />
          <ProgressRing progress={64} />
          <CircularProgress value={30} size="large" aria-label="Benchmark progress" />
          <UsageMeter value={85} tone="warning" aria-label="Daily AI allowance" />
        </Row>
      </Specimen>

      <Specimen title="Labels and facts">
        <Row>
          <Badge>6</Badge>
          <Badge variant="new">New</Badge>
          <Badge variant="success">Passed</Badge>
          <NewIndicator visible />
        </Row>
        <Row>
          <MetaList wrap={false}>
            <MetaListItem as="li" emphasis="strong">
              8 matches
            </MetaListItem>
            <MetaListItem as="li">1,126 steps</MetaListItem>
            <MetaListItem as="li">0.31 ms</MetaListItem>
          </MetaList>
          <MetaList error>
            <MetaListItem as="li">Pattern Error</MetaListItem>
          </MetaList>
          <MetaList variant="boxed">
            <MetaListItem as="li" color="positive">
              Passed
            </MetaListItem>
            <MetaListItem as="li" color="negative">
              Failed
            </MetaListItem>
          </MetaList>
        </Row>
        <MetaList>
          <MetaListItem as="li" truncate>
            A fact that fits
          </MetaListItem>
        </MetaList>
        <div className={styles.narrow}>
          <MetaList wrap={false}>
            <MetaListItem as="li">Line 6</MetaListItem>
            <MetaListItem as="li" truncate>
              Group with a very long name
            </MetaListItem>
          </MetaList>
        </div>
      </Specimen>

      <Specimen title="Notices">
        <Stack>
          <Callout actions={<Button variant="text" text="Fix with AI Assistant" />}>
            Expected a match, but the pattern found none.
          </Callout>
          <Callout tone="warning">This quantifier repeats exactly once and has no effect.</Callout>
          <Callout tone="success">All tests passed.</Callout>
          <Callout tone="info">The library is read only.</Callout>
          <Callout tone="loading">Comparing ten flavors</Callout>
        </Stack>
      </Specimen>

      <Specimen title="Nothing here yet">
        <EmptyState
          className={styles.plate}
          icon={FlaskConical}
          actions={<Button color="primary" text="Add unit test" />}
        >
          There are no unit tests.
        </EmptyState>
      </Specimen>

      <Specimen title="Something failed">
        <div className={styles.plate}>
          <FailingPanel />
        </div>
      </Specimen>

      <Specimen title="Surfaces">
        <Row>
          <PopoverSurface>A popover</PopoverSurface>
          <Button text="Celebrate" onClick={() => setCelebrates(true)} />
          {celebrates && <Confetti />}
          <Button text="Show more" onClick={() => setHasLatePart(true)} />
          {hasLatePart && <LatePart />}
        </Row>
      </Specimen>
    </>
  );
}
