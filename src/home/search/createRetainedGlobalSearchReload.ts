interface Options<Args extends unknown[]> {
  search: (...args: Args) => Promise<unknown>;
  /** Shows that a search is under way. */
  loading: () => void;
  /** Ends that, then runs what it is given. */
  dismiss: (afterHidden?: () => void) => void;
  alert: (message: string) => void;
  delay?: number;
}

/**
 * Searches after a short pause in the typing. Only the newest search ends the loading sign or tells
 * of a failure, and none does while its screen is away.
 */
export function createRetainedGlobalSearchReload<Args extends unknown[]>(options: Options<Args>) {
  const { search, loading, dismiss, alert, delay = 100 } = options;
  let isActive = true;
  let isDisposed = false;
  let generation = 0;
  let isLoadingShown = false;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function hideLoading(afterHidden?: () => void) {
    isLoadingShown = false;
    dismiss(afterHidden);
  }

  async function run(args: Args) {
    if (!isActive) return;
    generation += 1;
    const own = generation;
    const isNewest = () => isActive && own === generation;
    loading();
    isLoadingShown = true;
    try {
      await search(...args);
      if (isNewest()) hideLoading();
    } catch (error) {
      if (!isNewest()) return;
      hideLoading(() => {
        if (isNewest()) alert((error as Error).message);
      });
    }
  }

  function stopWaiting() {
    clearTimeout(timer);
    timer = undefined;
  }

  function wait(args?: Args) {
    stopWaiting();
    timer = setTimeout(() => {
      timer = undefined;
      if (args) run(args);
    }, delay);
  }

  function setActive(flag: boolean) {
    if (isDisposed) return;
    isActive = flag;
    if (flag) return;
    generation += 1;
    stopWaiting();
    if (isLoadingShown) hideLoading();
  }

  return {
    schedule: (...args: Args) => wait(args),
    /**
     * Without the pause; of letters that come within it, as a scanner's do, only the first and the
     * last. The time between them wouldn't tell: a slow device hears each after drawing the one before.
     */
    startTyped(...args: Args) {
      const isFirst = timer === undefined;
      if (isFirst) run(args);
      wait(isFirst ? undefined : args);
    },
    setActive,
    /** From then on nothing has an effect. */
    dispose() {
      setActive(false);
      isDisposed = true;
    },
  };
}
