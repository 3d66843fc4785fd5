import { Component, type ReactNode } from 'react';

export interface ErrorBoundaryProps {
  /** Drawn in place of children that threw. Without it they vanish silently, which suits side features. */
  fallback?: (retry: () => void) => ReactNode;
  /** When it changes, the children are tried again. */
  resetKey?: unknown;
  children: ReactNode;
}

/** Keeps a rendering error from unmounting what stands around it. React reports the error to the console. */
export class ErrorBoundary extends Component<ErrorBoundaryProps> {
  override state = { broken: false, resetKey: this.props.resetKey };

  static getDerivedStateFromError() {
    return { broken: true };
  }

  static getDerivedStateFromProps({ resetKey }: ErrorBoundaryProps, state: { resetKey: unknown }) {
    return Object.is(resetKey, state.resetKey) ? null : { broken: false, resetKey };
  }

  override render() {
    return this.state.broken ? this.props.fallback?.(() => this.setState({ broken: false })) : this.props.children;
  }
}
