import type { CancelToken } from './Connection';

export const USER_CANCEL_ERROR = 'USER_CANCEL_ERROR';

/** The first promise to settle decides, unless the token's owner cancels before. */
export function cancelablePromise<Result>(promises: Promise<Result>[], token?: CancelToken) {
  if (!token) return Promise.race(promises);
  const cancelled = new Promise<never>((_resolve, reject) => {
    token.cancel = () => reject(new Error(USER_CANCEL_ERROR));
  });
  return Promise.race([...promises, cancelled]);
}
