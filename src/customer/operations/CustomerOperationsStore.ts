import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { GradientColors } from '../../components/theme/ThemeKit';
import { loadInBackground } from '../../core/loading/loadAgain';
import { t } from '../../core/texts/i18n';
import { CustomerApiSvc } from '../CustomerApiSvc';
import { type CrowdItem, CustomerType, systemCrowds } from './crowdKinds';

export const CustomerGroupType = {
  CustomerGroupTypeForRecommend: 'recommend',
  CustomerGroupTypeForCustom: 'custom',
} as const;

export type CustomerGroupType = (typeof CustomerGroupType)[keyof typeof CustomerGroupType];

const { CustomerGroupTypeForRecommend, CustomerGroupTypeForCustom } = CustomerGroupType;

interface CustomCrowd {
  id: number;
  name: string;
  criteriaNum?: number;
  custNum: number;
}

const PAGE_SIZE = 20;

/** The crowds of customers that the shop works through. */
export class CustomerOperationsStore {
  customerGroupType: CustomerGroupType = CustomerGroupTypeForRecommend;
  /** How many customers are in each crowd of the server. */
  private numbers: Record<string, number> = {};
  private customCrowds: CustomCrowd[] = [];

  constructor() {
    makeAutoObservable<CustomerOperationsStore, 'numbers' | 'customCrowds'>(this, {
      numbers: observableRef,
      customCrowds: observableRef,
    });
  }

  get isCustom() {
    return this.customerGroupType === CustomerGroupTypeForCustom;
  }

  get crowds(): CrowdItem[] {
    if (this.isCustom) {
      return this.customCrowds.map(({ id, name, criteriaNum = 0, custNum }) => ({
        id,
        title: name,
        detail: t('criteriaMet', { count: criteriaNum }),
        number: custNum,
        type: CustomerType.CustomerTypeForCus,
        iconName: 'kehuyunying-qianlikehu' as const,
        iconBackgroundColor: GradientColors.blue,
      }));
    }
    return systemCrowds().map((crowd) => ({ ...crowd, number: this.numbers[crowd.type] }));
  }

  setGroupType(type: CustomerGroupType) {
    this.customerGroupType = type;
  }

  /** Both kinds are kept apart, so that a late answer shows where it belongs. */
  loadData() {
    return this.isCustom ? this.loadCustomCrowds() : this.loadNumbers();
  }

  private async loadNumbers() {
    const { data } = await CustomerApiSvc.fetchCustomerOperationsForNums({});
    runInAction(() => {
      this.numbers = { ...this.numbers, ...(data as Record<string, number>) };
    });
  }

  private async loadCustomCrowds() {
    const crowds = new Map<number, CustomCrowd>();
    let known: number;
    do {
      known = crowds.size;
      const page = { pageNo: known / PAGE_SIZE + 1, pageSize: PAGE_SIZE };
      const { data } = await CustomerApiSvc.fetchCustomerOperationsRuleList(page);
      for (const crowd of (data as { rows?: CustomCrowd[] }).rows ?? []) {
        crowds.set(crowd.id, crowd);
      }
    } while (crowds.size === known + PAGE_SIZE);
    runInAction(() => {
      this.customCrowds = [...crowds.values()];
    });
  }

  async deleteCustomerOperationsRuleItem(id: number) {
    await CustomerApiSvc.deleteCustomerOperationsRuleItem({ id });
    await loadInBackground(() => this.loadData());
  }
}
