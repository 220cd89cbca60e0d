/**
 * Hands errors that nothing caught to one handler: thrown ones through the global handler, and
 * rejected promises, marked as not fatal, where the engine offers its tracker.
 */
type Handler = (error: Error, isFatal?: boolean) => void;

interface Engine {
  ErrorUtils: { setGlobalHandler(handler: Handler): void };
  HermesInternal?: {
    enablePromiseRejectionTracker?(options: {
      allRejections: boolean;
      onUnhandled(id: number, reason: Error): void;
    }): void;
  };
}

/** Replaces the framework's handler, which would end the application. */
export function onUncaughtError(handler: Handler) {
  const { ErrorUtils, HermesInternal } = globalThis as unknown as Engine;
  ErrorUtils.setGlobalHandler(handler);
  HermesInternal?.enablePromiseRejectionTracker?.({
    allRejections: true,
    onUnhandled: (_id, reason) => handler(reason, false),
  });
}
