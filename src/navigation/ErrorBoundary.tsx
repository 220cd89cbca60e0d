import { Component, type ReactNode } from 'react';
import { AppLogger } from '../core/usage/AppLogger';
import { crashReport } from '../platform/crashReport';

interface Props {
  children: ReactNode;
  /** Takes the place of what can't be drawn; `drawAgain` gives it another try. */
  renderError?(error: Error, drawAgain: () => void): ReactNode;
  onError?(error: Error): void;
}

/** What can't be drawn takes nothing along that stands around it. */
export class ErrorBoundary extends Component<Props> {
  static getDerivedStateFromError(error: Error) {
    return { error };
  }

  override state: { error?: Error } = {};

  override componentDidCatch(error: Error) {
    crashReport.captureException(error);
    AppLogger.logDefault(`js error: Fatal: ${error.name} ${error.message}`);
    this.props.onError?.(error);
  }

  override render() {
    const { children, renderError } = this.props;
    const { error } = this.state;
    if (!error) return children;
    return renderError?.(error, () => this.setState({ error: undefined })) ?? null;
  }
}
