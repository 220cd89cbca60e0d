import { Toast } from './Toast';

let running = 0;

/**
 * Shows that something goes on, and blocks the screen, until the work is done or has failed. With work
 * in two panes at once the sign stays until both are done.
 */
export async function withLoading<Result>(
  work: () => Promise<Result>,
  text?: string,
): Promise<Result> {
  Toast.loading(text);
  running += 1;
  try {
    return await work();
  } finally {
    running -= 1;
    if (!running) Toast.endLoading();
  }
}
