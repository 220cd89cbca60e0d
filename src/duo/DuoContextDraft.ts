interface Blocker {
  /** Shown in place of the change. */
  reason: string;
}

/** What forbids to log out or to switch the shop: unsaved work in another pane. A phone has none. */
export function getCurrentDuoContextChangeBlocker(_options?: {
  excludeClearDataToken?: unknown;
}): Blocker | null {
  return null;
}

export function subscribeDuoContextDraftChanges(_listener: () => void): () => void {
  return () => {};
}
