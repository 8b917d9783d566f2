import { Component, type ReactNode } from "react";

interface ErrorBoundaryProps {
  /** What stands in the place of the children once one of them has thrown. */
  fallback: (error: unknown) => ReactNode;
  /** Hears of the error when the fallback is shown. */
  onError?: (error: unknown) => void;
  children?: ReactNode;
}

interface ErrorBoundaryState {
  /** In a record of its own, since anything can be thrown, also null. */
  failure: { error: unknown } | null;
}

/** Catches what its children throw while they render. It recovers only by being replaced. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, ErrorBoundaryState> {
  override state: ErrorBoundaryState = { failure: null };

  static getDerivedStateFromError(error: unknown): ErrorBoundaryState {
    return { failure: { error } };
  }

  override componentDidCatch(error: unknown): void {
    this.props.onError?.(error);
  }

  override render(): ReactNode {
    const { failure } = this.state;
    return failure ? this.props.fallback(failure.error) : this.props.children;
  }
}
