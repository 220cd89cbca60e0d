import { makeAutoObservable, observableRef } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { BillApiSvc, type LastSale } from '../editor/BillApiSvc';
import type { LoadedLine } from '../editor/LoadedBill';
import { goodsKeyOf } from '../editor/styleMap';
import type { SaleEditorStore } from './SaleEditorStore';

/** From which sale goods may be that come back without a receipt. Not every server tells it. */
export class LastSaleSearch {
  sale?: LastSale = undefined;
  /** Somebody has said that they aren't. */
  isOther = false;
  /** As it was when somebody went there to take them back. */
  private opened?: LastSale = undefined;
  private asked = '';
  private readonly reads = new NewestRequest();

  constructor(private readonly bill: SaleEditorStore) {
    makeAutoObservable<this, 'bill' | 'reads'>(this, {
      sale: observableRef,
      bill: false,
      reads: false,
    });
  }

  async read() {
    const { hashkey, unnamedReturns } = this.bill;
    const asked = unnamedReturns && hashkey + unnamedReturns;
    if (asked !== this.asked) {
      this.asked = asked;
      this.sale = undefined;
      this.opened = undefined;
      this.isOther = false;
    }
    if (!asked) {
      this.reads.drop();
      return;
    }
    const jsonParam = { ...JSON.parse(unnamedReturns), billId: this.opened?.id };
    await this.reads.apply(BillApiSvc.fetchLastSale({ jsonParam }), ({ data }) => {
      // Where there is none, the answer is empty.
      this.sale = data?.id ? data : undefined;
    });
  }

  /** The sale with which they have come back by now. */
  get cameBackOn() {
    const { opened, sale } = this;
    if (!opened || (opened.id === sale?.id && sale.left >= opened.left)) return undefined;
    return opened.billNo;
  }

  /** Whether the goods have come back with the sale that was opened for them, or do so with these lines of another bill. */
  async isLeftFor(lines: readonly LoadedLine[] = []) {
    if (!this.opened) return false;
    // Without an answer it is as it was heard last.
    await this.read().catch(() => undefined);
    const keys = this.bill.detailItems.map(({ goodsItem }) => goodsItem.key);
    const comesBack = lines.some((line) => line.relBillDetId && keys.includes(goodsKeyOf(line)));
    return Boolean(this.cameBackOn || (this.opened && comesBack));
  }

  deny() {
    this.isOther = true;
  }

  open(navigation: Pick<ScreenProps['navigation'], 'navigate'>) {
    this.opened = this.sale;
    navigation.navigate('SaleBillDetailsV2Screen', { billId: this.sale?.id });
  }
}
