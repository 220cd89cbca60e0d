import { action, makeObservable, observable } from 'mobx';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { Ticked } from '../../components/list/Ticked';
import { loadInBackground } from '../../core/loading/loadAgain';
import { type Customer, CustomerApiSvc } from '../CustomerApiSvc';
import { type LabelCustomer, VipCardApi } from '../card/VipCardApi';
import { CustomerLabelSvc } from './CustomerLabelSvc';

type Id = number | string;

/** The customers who carry a label. */
class LabelCustomersStore extends ListBaseStore<LabelCustomer> {
  searchToken = '';

  constructor(private readonly labelId: Id) {
    super();
  }

  override formData(): ListParams {
    const { searchToken } = this;
    return searchToken ? { searchToken } : {};
  }

  async executeRequest({ wrapper, ...params }: ListParams) {
    const { data } = await VipCardApi.findByLabelId({
      ...params,
      jsonParam: { labelId: this.labelId, orderBy: 'updateDate', orderByDesc: true },
    });
    return { data: { rows: data.rows?.[0]?.details ?? [], total: data.total } };
  }
}

/** Customers who don't carry a label yet; some are chosen to get it. */
export class LabelCandidatesStore extends ListBaseStore<Customer> {
  readonly ticked = new Ticked<Customer>(({ id }) => id);
  searchToken = '';

  constructor(private readonly labelId: Id) {
    super();
  }

  override formData(): ListParams {
    const { labelId, searchToken } = this;
    return {
      jsonParam: { flag: 1, withoutLabel: labelId, ...(searchToken && { searchToken }) },
    };
  }

  executeRequest(params: ListParams) {
    return CustomerApiSvc.fetchCustomerList(params);
  }

  async editLabelOnSave() {
    await CustomerLabelSvc.changeCustomers(this.labelId, this.ticked.keys, []);
  }
}

/** One label: its name, and whom the shop calls so. */
export class CustomerLabelStore {
  readonly customers: LabelCustomersStore;

  constructor(
    readonly labelId: Id,
    public labelName: string,
  ) {
    this.customers = new LabelCustomersStore(labelId);
    makeObservable(this, { labelName: observable, setName: action });
  }

  setName(labelName: string) {
    this.labelName = labelName;
  }

  /** The new name shows at once; a refused one gives way to the old. */
  async rename(labelName: string) {
    const old = this.labelName;
    this.setName(labelName.trim());
    try {
      await CustomerLabelSvc.rename(this.labelId, labelName);
    } catch (error) {
      this.setName(old);
      throw error;
    }
  }

  async deleteLabelCustomer(customerId: Id) {
    await CustomerLabelSvc.changeCustomers(this.labelId, [], [customerId]);
    await loadInBackground(() => this.customers.reload());
  }
}

/** What screens of labels tell each other. */
export const LabelEvents = {
  editLabelName: 'editLabelName',
  editLabelChooseCustomerSave: 'editLabelChooseCustomerSave',
  /** The labels of a customer were changed from his page. */
  SAVE_LABEL_CUSTOMER_EDIT: 'SAVE_LABEL_CUSTOMER_EDIT',
} as const;
