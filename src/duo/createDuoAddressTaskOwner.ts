interface Owner {
  /** Whether the page is still where it was, in the same login and shop. */
  activity: { valid(): boolean };
  /** Closes the page, whatever lies over it. */
  close(): void;
}

/**
 * For pages that save, delete or choose something and hand it to the page beneath. One task runs at a
 * time, so that a second press saves nothing twice. What is saved closes its page, wherever the
 * receiver went on; a task whose page has gone does nothing more.
 */
export function createDuoAddressTaskOwner({ activity, close }: Owner) {
  let cancelRunning: (() => void) | undefined;

  function begin() {
    if (cancelRunning || !activity.valid()) return null;
    const cleanups: (() => void)[] = [];
    let isCancelled = false;

    function cancel() {
      if (isCancelled) return;
      isCancelled = true;
      cancelRunning = undefined;
      for (const clean of cleanups.splice(0)) clean();
    }

    function isCurrent() {
      if (!isCancelled && !activity.valid()) cancel();
      return !isCancelled;
    }

    cancelRunning = cancel;
    return {
      cancel,
      isCurrent,
      /** Closes a loading sign or a question with the task. */
      own(clean: () => void) {
        if (isCancelled) clean();
        else cleanups.push(clean);
      },
      finish<Result>(receive?: (result: Result) => void, result?: Result) {
        if (!isCurrent()) return false;
        cancel();
        try {
          receive?.(result as Result);
        } finally {
          close();
        }
        return true;
      },
    };
  }

  return { begin, dispose: () => cancelRunning?.() };
}
