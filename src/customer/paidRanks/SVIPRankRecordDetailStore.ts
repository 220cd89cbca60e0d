import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import type { BillFullPayWay } from '../../bill/details/BillFullRecord';
import { BillResult } from '../../bill/editor/BillResult';
import { isOnline, isPaidOnline, isUnpaidOnline } from '../../bill/payment/onlineWays';
import { payWaysText } from '../../bill/payWaysText';
import { withConsent } from '../../bill/refund/withConsent';
import { withLoading } from '../../components/popup/withLoading';
import { plus } from '../../core/numbers/DecimalMath';
import { asSeen } from '../../core/saving/asSeen';
import { SaveKeys, type SeenRecord } from '../../core/saving/SaveKeys';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { listed } from '../../core/texts/punctuation';
import { tellMoneyChanged } from '../pay/tellMoneyChanged';
import { paidRankApi, type RankBill } from './paidRankApi';

/** The bill that sold somebody a rank. */
export class SVIPRankRecordDetailStore {
  orderData?: RankBill = undefined;
  /** What the customer got with the rank goes with the bill. */
  reclaimBenefits = true;

  constructor(readonly orderId: number) {
    makeAutoObservable(this, { orderData: observableRef, orderId: false });
  }

  async initialLoad() {
    const { data } = await paidRankApi.bill({ id: this.orderId });
    runInAction(() => {
      this.orderData = data;
    });
  }

  private get payways(): BillFullPayWay[] {
    return this.orderData?.payways ?? [];
  }

  get payway() {
    return payWaysText(this.payways);
  }

  get hasOnlinePay() {
    return this.payways.some(isOnline);
  }

  get hasPaidOnline() {
    return this.payways.some(isPaidOnline);
  }

  /** What is still to come online. */
  get openMoney() {
    const open = this.payways.filter(isUnpaidOnline);
    return plus(0, ...open.map(({ money }) => Number(money)));
  }

  /** For the page that waits for the money. */
  get result() {
    const { main } = this.orderData ?? {};
    return Object.assign(new BillResult(), {
      val: main?.id,
      billNo: main?.billNo,
      customerID: main?.compId,
      customer: main?.vxCaption?.compId ?? '',
    });
  }

  /** What he got, in words. */
  get benefits() {
    const { score, giftMoney, coupons = [] } = this.orderData?.main.benefits ?? {};
    return listed([
      ...(score && stores.commonStore.useScore ? [`${t('rankScore')} ${score}`] : []),
      ...(giftMoney ? [`${t('rankGiftMoney')} ${moneyText(giftMoney)}`] : []),
      ...coupons.map(({ title = t('rankCoupons'), num }) => `${title} ${t('piecesOf', { num })}`),
    ]);
  }

  setReclaimBenefits(isOn: boolean) {
    this.reclaimBenefits = isOn;
  }

  get seen() {
    return { id: this.orderId, ver: this.orderData?.main.ver };
  }

  /** The answer can say that the shop has to top up its online account first. */
  deleteBill(seen: SeenRecord, securityCode?: string) {
    const { reclaimBenefits, orderData } = this;
    const saveKeys = new SaveKeys('paid rank bill', () =>
      tellMoneyChanged('OPEN_SVIP', orderData?.main.compId),
    );
    return withConsent((consent, moneyDay) =>
      withLoading(() =>
        asSeen(
          () =>
            saveKeys.save(seen, 'cancel', (form) =>
              paidRankApi.cancel({
                jsonParam: { ...form, reclaimBenefits, securityCode, consent, moneyDay },
              }),
            ),
          () => this.initialLoad(),
        ),
      ),
    );
  }
}
