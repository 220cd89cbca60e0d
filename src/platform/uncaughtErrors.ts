type Handler = (error: Error, isFatal?: boolean) => void;

interface ErrorUtils {
  setGlobalHandler(handler: Handler): void;
}

/** Replaces the framework's handler, which would end the application. */
export function onUncaughtError(handler: Handler) {
  (globalThis as unknown as { ErrorUtils: ErrorUtils }).ErrorUtils.setGlobalHandler(handler);
}
