import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { BillApiSvc, type LastSale } from '../editor/BillApiSvc';
import { BillDetailItem } from '../editor/BillDetailItem';
import type { LoadedLine } from '../editor/LoadedBill';
import { goodsKeyOf } from '../editor/styleMap';
import { PendingBillSvc } from '../pending/PendingBillSvc';
import type { SaleEditorStore } from './SaleEditorStore';

type Pieces = Pick<LoadedLine, 'tenantSpuId' | 'colorId' | 'sizeId' | 'num'>;

const countOf = (pieces: readonly Pieces[], key: string) =>
  plus(0, ...pieces.filter((piece) => goodsKeyOf(piece) === key).map(({ num }) => num));

/** From which sale goods may be that come back without a receipt. Not every server tells it. */
export class LastSaleSearch {
  sale?: LastSale = undefined;
  /** Somebody has said that they aren't. */
  isOther = false;
  /** Where somebody went to take them back: it stays the one that they are from, whoever the bill is for by then. */
  opened?: LastSale = undefined;
  /** All that was on the bill has come back there. */
  private isDone = false;
  private asked = '';
  private readonly reads = new NewestRequest();

  constructor(private readonly bill: SaleEditorStore) {
    makeAutoObservable<this, 'bill' | 'reads'>(this, {
      sale: observableRef,
      opened: observableRef,
      bill: false,
      reads: false,
    });
  }

  /** What has come back with this sale since it was found leaves the bill, however long that waits. */
  get followed() {
    return this.opened ?? (this.isOther ? undefined : this.sale);
  }

  /** Of which goods and customer it is asked, as text, whatever else is taken for them. */
  get question() {
    const { looseReturns, mayRefund, customer } = this.bill;
    if (!looseReturns.length || !(mayRefund || this.opened)) return '';
    const details = looseReturns.map(({ goodsItem: { tenantSpuId, colorID, sizeID } }) => {
      return { tenantSpuId, colorId: colorID, sizeId: sizeID };
    });
    return JSON.stringify({ compId: customer?.id ?? 0, details });
  }

  /** Goes on with the next bill where nothing is left for this one, as after a save. */
  async follow() {
    await this.read();
    if (!this.isDone) return;
    runInAction(() => {
      this.isDone = false;
    });
    await this.bill.startAfresh();
    EventBus.emit(EventTypes.BILL_AGAIN, true);
  }

  private async read() {
    const { bill, question } = this;
    if (question !== this.asked) {
      // A bill that was left knows one already.
      if (this.asked) this.sale = undefined;
      this.asked = question;
      this.isOther = false;
    }
    if (!question) {
      this.reads.drop();
      return;
    }
    const { followed } = this;
    const jsonParam = { ...JSON.parse(question), billId: followed?.id };
    await this.reads.apply(BillApiSvc.fetchLastSale({ jsonParam }), ({ data }) => {
      // What is being paid stays as it is.
      if (bill.sent || bill.accounts.isOpen) return;
      const isSame = followed === this.followed;
      // Where there is none, the answer is empty, and a changed sale is there already.
      this.sale = data?.id && data.id !== bill.savedBill?.id ? data : undefined;
      if (followed && isSame) this.takeOff(followed, data?.id === followed.id ? data.left : []);
    });
  }

  /** So many are still with their customer: the others aren't paid for here, too. */
  private takeOff(from: LastSale, left: LastSale['left']) {
    const { bill } = this;
    if (this.opened) this.opened = { ...from, left };
    const back = bill.looseReturns.flatMap((line) => {
      const { key } = line.goodsItem;
      const num = Math.min(minus(countOf(from.left, key), countOf(left, key)), -line.num);
      return num > 0 ? { line, num: plus(line.num, num) } : [];
    });
    if (!back.length) return;
    for (const { line, num } of back) {
      if (num) bill.updateDetailItem(BillDetailItem.copy(line, { num }));
      else bill.deleteDetailItem(line.key);
    }
    this.isDone = bill.isEmpty && !bill.isFilling;
    Toast.show(t('cameBackOn', { billNo: from.billNo }));
    // Where that fails, they leave it when somebody takes it up.
    this.renewSuspended().catch(() => undefined);
  }

  /** Whoever takes the bill up next, on whichever device, finds it as it is by now. */
  private async renewSuspended() {
    const { bill } = this;
    const { type, originData } = bill;
    if (type !== 'pending' || !originData) return;
    const { pendId, main } = originData;
    if (bill.isEmpty) await PendingBillSvc.remove({ id: pendId ?? main.id, ver: main.ver });
    else main.ver = (await bill.suspend()).data.ver;
  }

  /** Another bill begins: what comes back on that leaves this one, too. */
  async leaveTo(next: readonly LoadedLine[] = []) {
    // Without an answer it is as it was heard last.
    await this.read().catch(() => undefined);
    const { opened } = this;
    const named = next.filter(({ relBillDetId }) => relBillDetId);
    if (opened) this.takeOff(opened, [...opened.left, ...named]);
  }

  deny() {
    this.isOther = true;
    this.opened = undefined;
  }

  async open(navigation: Pick<ScreenProps['navigation'], 'navigate'>) {
    this.opened = this.sale;
    if (this.bill.type === 'pending') await withLoading(() => this.renewSuspended());
    navigation.navigate('SaleBillDetailsV2Screen', { billId: this.opened?.id });
  }

  reset() {
    this.sale = undefined;
    this.isOther = false;
    this.opened = undefined;
    this.isDone = false;
    this.asked = '';
    this.reads.drop();
  }
}
