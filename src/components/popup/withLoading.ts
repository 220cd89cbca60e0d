import { Toast } from './Toast';

/** Shows that something goes on, and blocks the screen, until the work is done or has failed. */
export async function withLoading<Result>(work: () => Promise<Result>): Promise<Result> {
  Toast.loading();
  try {
    return await work();
  } finally {
    Toast.dismiss();
  }
}
