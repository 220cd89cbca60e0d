interface Options {
  enabled: boolean;
  /** The bill is loaded and its editor complete. */
  onReady(): void;
  /** A new bill begins. */
  onPending?(): void;
  isCurrent?(): boolean;
}

/** Turns the loads of a bill editor into one signal that its bill is ready. */
export function createDuoBillSceneLoadTracker(options: Options) {
  const { enabled, onReady, onPending, isCurrent = () => true } = options;
  let newest = 0;
  let isLoaded = false;
  let isComplete = false;
  let isPublished = false;
  let isDisposed = false;
  let resolveBegun: (() => void) | undefined;

  function publish() {
    if (!enabled || isDisposed || isPublished || !isLoaded || !isComplete) return;
    try {
      if (!isCurrent()) return;
    } catch {
      return;
    }
    isPublished = true;
    onReady();
    resolveBegun?.();
    resolveBegun = undefined;
  }

  return {
    /** Starts a new bill; the promise resolves when that bill is ready. */
    begin(): Promise<void> | undefined {
      if (!enabled || isDisposed) return undefined;
      newest += 1;
      isLoaded = false;
      isComplete = false;
      isPublished = false;
      onPending?.();
      return new Promise((resolve) => {
        resolveBegun = resolve;
      });
    },

    /** Only the newest load counts. Whoever started it reports its failure. */
    track<T>(load: Promise<T>): Promise<T> {
      if (!enabled || isDisposed) return load;
      newest += 1;
      const ticket = newest;
      isLoaded = false;
      load.then(
        () => {
          if (isDisposed || ticket !== newest) return;
          isLoaded = true;
          publish();
        },
        () => {},
      );
      return load;
    },

    complete() {
      isComplete = true;
      publish();
    },

    dispose() {
      isDisposed = true;
      resolveBegun = undefined;
    },
  };
}
