import { Component, type ComponentType, Fragment, type ReactNode } from 'react';
import { Button } from '../kit/controls/button.tsx';

interface PageBoundaryProps {
  path: string;
  /** Stands around the notice, where the window's own bar may be what broke. */
  frame?: ComponentType<{ children: ReactNode }>;
  children: ReactNode;
}

/** A page that breaks leaves the window usable around it. */
export class PageBoundary extends Component<PageBoundaryProps> {
  override state = { broken: false };

  static getDerivedStateFromError() {
    return { broken: true };
  }

  override componentDidUpdate(before: { path: string }) {
    if (this.state.broken && before.path !== this.props.path) this.setState({ broken: false });
  }

  override render() {
    if (!this.state.broken) return this.props.children;
    const Frame = this.props.frame ?? Fragment;
    return (
      <Frame>
        <div className="grid h-full place-content-center justify-items-center gap-3 text-muted">
          页面出错了
          <Button onClick={() => this.setState({ broken: false })}>重试</Button>
        </div>
      </Frame>
    );
  }
}
