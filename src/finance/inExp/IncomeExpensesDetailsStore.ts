import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { type InExpRow, incomeExpenseApi } from './incomeExpenseApi';

export interface CategoryBills {
  catId: string;
  /** 1 income, 2 expenses. */
  inExpType: number;
  /** The days of the sum that was tapped: its bills add up to it. */
  proDateGte?: string;
  proDateLte?: string;
}

/** The bills of one category. */
export class IncomeExpensesDetailsStore extends ListBaseStore<InExpRow> {
  constructor(private readonly asked: CategoryBills) {
    super();
  }

  override formData(): ListParams {
    const { catId, inExpType, proDateGte, proDateLte } = this.asked;
    return { jsonParam: { catId, inExpType, proDateGte, proDateLte } };
  }

  executeRequest(params: ListParams) {
    return incomeExpenseApi.fetchInExpBillDetailList(params);
  }
}
