import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { t } from '../../../core/texts/i18n';
import { BillApiSvc } from '../../editor/BillApiSvc';

/** A voucher of another platform. */
export interface Voucher {
  id: number;
  code: string;
  title: string;
  dealMarketPrice: number;
  count: number;
}

/** How many of a voucher the customer hands in. */
export interface UsedVoucher {
  coupon: Voucher;
  useCount: number;
}

/** The vouchers that a customer shows, while they are checked. */
export class VerifyCouponsStore {
  vouchers: UsedVoucher[];

  constructor(used: readonly UsedVoucher[] = []) {
    this.vouchers = [...used];
    makeAutoObservable(this, { vouchers: observableRef });
  }

  /** Finds what belongs to a voucher's code; rejects with the reason why it can't be used. */
  async find(code: string) {
    const { data } = await BillApiSvc.findVouchers({
      jsonParam: { code: code.trim() },
    });
    const found = data?.rows ?? [];
    if (!found.length) throw new Error(t('voucherNotFound'));
    runInAction(() => {
      const isNew = ({ id }: Voucher) => !this.vouchers.some(({ coupon }) => coupon.id === id);
      const added = found.filter(isNew).map((coupon) => ({ coupon, useCount: 1 }));
      this.vouchers = [...added, ...this.vouchers];
    });
  }

  /** 0 takes the voucher off the list. */
  setCount(id: number, useCount: number) {
    this.vouchers = this.vouchers
      .map((voucher) => (voucher.coupon.id === id ? { ...voucher, useCount } : voucher))
      .filter((voucher) => voucher.useCount > 0);
  }
}
