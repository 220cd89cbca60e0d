import { Toast } from './Toast';

/** Tells in passing why a step wasn't taken, where `showError` would stop a queue. */
export function mentionError(error: unknown): void {
  Toast.show((error as Error).message);
}
