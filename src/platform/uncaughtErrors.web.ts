/**
 * Reports thrown errors as fatal and promise rejections without a handler as not fatal.
 */
type Handler = (error: Error, isFatal?: boolean) => void;

export function onUncaughtError(handler: Handler) {
  window.addEventListener('error', ({ error }) => handler(error, true));
  window.addEventListener('unhandledrejection', ({ reason }) => handler(reason, false));
}
