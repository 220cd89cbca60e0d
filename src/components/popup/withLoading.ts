import { Toast } from './Toast';

let running = 0;

/**
 * Shows that something is done, and blocks the screen, until it is or has failed. With work in two panes
 * at once the sign stays until both are done. What a page reads has its sign in the page: `useReading`.
 */
export async function withLoading<Result>(
  work: () => Promise<Result>,
  text?: string,
): Promise<Result> {
  running += 1;
  Toast.loading(text);
  try {
    return await work();
  } finally {
    running -= 1;
    if (!running) Toast.endLoading();
  }
}
