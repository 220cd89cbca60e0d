import { action, makeObservable, observable } from 'mobx';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { minus } from '../../core/DecimalMath';
import { t } from '../../core/i18n';
import type { Json } from '../../core/Json';
import { NumberUtl } from '../../core/NumberUtl';
import { SaveKey } from '../../core/SaveKey';
import { stores } from '../../core/stores';
import { CustomerApiSvc } from '../CustomerApiSvc';

const CUSTOMER = 2;

/** Every change of one customer's points. */
export class CustomerScoreStore extends ListBaseStore<Json> {
  /** The kind of changes that are listed; all without one. */
  bizType = '';
  private readonly saveKey = new SaveKey();

  constructor(readonly custId: number) {
    super();
    makeObservable(this, { bizType: observable, setBizType: action });
  }

  setBizType(bizType: string) {
    this.bizType = bizType;
  }

  override formData(): ListParams {
    const { enableCheckMutilShopBill, shopId } = stores.commonStore;
    return {
      ...{ traderKind: String(CUSTOMER), traderId: this.custId },
      ...(this.bizType && { bizTypeIn: this.bizType }),
      ...(!enableCheckMutilShopBill && { shopId }),
    };
  }

  executeRequest(params: ListParams) {
    return CustomerApiSvc.searchScoreList(params) as Promise<{ data: Json }>;
  }

  /** What the customer has now; rejects when nobody can say. */
  async loadScore(): Promise<number> {
    const { shopId } = stores.commonStore;
    const who = { traderKind: CUSTOMER, traderCap: 2, traderId: this.custId, shopId };
    const { score } = (await CustomerApiSvc.fetchScoreAndBalance(who)).data;
    if (score === undefined) throw new Error(t('listFailed'));
    return score;
  }

  /** Brings the customer from what he has to so many points. */
  async adjustScore(text: string, current: number) {
    if (!NumberUtl.isNumber(text)) throw new Error(t('enterMeaningfulPoints'));
    if (Number(text) < 0) throw new Error(t('pointsCantBeNegative'));
    const { shopId, userId, priceScale } = stores.commonStore;
    const score = NumberUtl.toFixed(minus(Number(text), current), priceScale);
    const change = { shopId, traderId: this.custId, traderKind: CUSTOMER, ownerId: userId, score };
    await this.saveKey.save((hashKey) =>
      CustomerApiSvc.saveScoreChange({ jsonParam: { ...change, hashKey } }),
    );
  }
}
