import { Component, type ReactNode } from 'react';

interface ErrorBoundaryProps {
  /** Rendered instead of children that threw. By default nothing is rendered, which suits minor features. */
  fallback?: (retry: () => void) => ReactNode;
  /** The children are rendered again when this changes. */
  resetKey?: unknown;
  children: ReactNode;
}

/** Keeps a render error from unmounting the surrounding tree. React reports the error to the console. */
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
