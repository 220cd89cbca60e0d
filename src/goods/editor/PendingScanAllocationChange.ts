import type { InvAllocation } from './stock/GoodsScanInvAllocationStore';

export interface ScanAllocationChange {
  kind: 'replace';
  items: InvAllocation[];
}

/** How pieces were spread anew, until the flow has taken it over. */
export class PendingScanAllocationChange {
  private value?: ScanAllocationChange;

  replace(items: InvAllocation[]) {
    this.value = { kind: 'replace', items };
  }

  current() {
    return this.value;
  }

  /** A change that came after the one that was handed on stays. */
  consume(change?: ScanAllocationChange) {
    if (this.value === change) this.value = undefined;
  }
}
