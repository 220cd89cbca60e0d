import type { Ref } from 'react';

export interface WebPageHandle {
  /** Whether the page has a step of its own to go back. */
  canGoBack(): boolean;
  goBack(): void;
  stop(): void;
  /** Sends the page a text, which reaches it as a "message" event. */
  post(text: string): void;
}

export interface WebPageProps {
  url: string;
  ref?: Ref<WebPageHandle>;
  /** Runs in the page after each load. A browser lets no script into foreign pages. */
  script?: string;
  /** Videos play where they stand instead of on the whole screen. */
  playsInline?: boolean;
  /** A text that the page sent. Pages of another origin than the opened one aren't heard. */
  onMessage?: (text: string) => void;
  onTitle?: (title: string) => void;
  /** Whether a swipe back would be the page's own. Only phones tell. */
  onSteps?: (canGoBack: boolean) => void;
  onError?: (message: string) => void;
}
