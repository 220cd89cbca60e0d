import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { Ticked } from '../../components/list/Ticked';
import type { SaveKey } from '../../core/saving/SaveKey';
import type { CustomerLabel } from '../card/VipCardApi';
import { CustomerLabelSvc } from './CustomerLabelSvc';

/** The shop's labels, of which some are chosen. */
export class ChooseLabelStore extends ListBaseStore<CustomerLabel> {
  readonly ticked = new Ticked<CustomerLabel>(({ id }) => id);

  /** `injectSelectedLabels` are chosen at first: they may be only some of those that a customer has. */
  constructor(private readonly injectSelectedLabels: readonly CustomerLabel[] = []) {
    super();
    this.ticked.toggleAll(injectSelectedLabels);
  }

  executeRequest(params: ListParams) {
    return CustomerLabelSvc.page(params);
  }

  /** The key belongs to one label: a correction after a lost answer renames that, and never another. */
  async addCustomerLabel(labelName: string, saveKey: SaveKey) {
    await saveKey.save((hashKey, id) => CustomerLabelSvc.save(labelName, hashKey, id));
    // The list says itself that it couldn't be loaded: the label is there.
    await this.reload().catch(() => undefined);
  }

  /** Only what was added and taken away is sent: labels that weren't shown here stay his. */
  async handleOnSave(compId: number | string) {
    const before = this.injectSelectedLabels.map(({ id }) => String(id));
    const added = this.ticked.rows.map(({ id }) => id).filter((id) => !before.includes(String(id)));
    const removed = before.filter((id) => !this.ticked.keys.includes(id));
    if (!added.length && !removed.length) return;
    await CustomerLabelSvc.changeOfCustomer(compId, added, removed);
  }
}
