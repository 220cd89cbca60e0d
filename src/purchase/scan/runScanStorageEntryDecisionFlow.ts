interface Hooks {
  /** Whether a bill was taken up again that was sent and never answered. */
  restorePendingSubmission(): Promise<boolean>;
  loadScanData(): Promise<void>;
  /** Whether the user goes on with a draft. */
  takeBackScanStashIfNeeded(): Promise<boolean>;
  selectScanStorageBillType(): Promise<void>;
  isConvertToOrder(): boolean;
  getProviderId(): number | undefined;
  handleStorageConflictPreCheck(): Promise<unknown>;
  /** The page is still open. */
  isActive(): boolean;
}

/** What is decided, in this order, before the user sees a supplier's bill. */
export async function runScanStorageEntryDecisionFlow(hooks: Hooks) {
  const { isActive } = hooks;
  if ((await hooks.restorePendingSubmission()) || !isActive()) return;
  await hooks.loadScanData();
  if (!isActive()) return;
  if ((await hooks.takeBackScanStashIfNeeded()) || !isActive()) return;
  await hooks.selectScanStorageBillType();
  if (!isActive()) return;
  if (hooks.isConvertToOrder()) await hooks.loadScanData();
  if (isActive() && hooks.getProviderId()) await hooks.handleStorageConflictPreCheck();
}
