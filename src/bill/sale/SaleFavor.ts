import { action, computed, makeObservable, observable } from 'mobx';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { Features } from '../../core/rights/Features';
import { mayWipeChangeOff } from '../../core/rights/mayWipeChangeOff';
import { stores } from '../../core/stores';
import { AppLogger } from '../../core/usage/AppLogger';
import type { LoadedBill } from '../editor/LoadedBill';
import { savedLetOffLeft } from '../letOffLeft';
import { autoFavorMoney, favorKind, parseFavorConfig } from './autoFavor';
import { type EraseModeName, type Erasure, eraseMoney } from './eraseMoney';
import { mostOffSale } from './mostChange';
import type { SaleEditorStore } from './SaleEditorStore';

/** A rule that can't be read wipes nothing. */
function readFavorConfig() {
  try {
    return parseFavorConfig(stores.commonStore.systemParam.rofa_sales_auto_favor_config);
  } catch {
    AppLogger.logDefault('autoFavor-> 自动抹零规则解析错误');
    return { enable: false, rule: 0 };
  }
}

/** Whether somebody has said what a suspended sale is let off: the shop's rule would have wiped something else off it. */
function isFavorTyped({
  favorMoney = 0,
  totalMoney,
  otherCost = 0,
}: Partial<LoadedBill['main']> = {}) {
  const whole = minus(plus(Number(totalMoney) || 0, favorMoney), otherCost);
  return favorMoney > 0 && favorMoney !== autoFavorMoney(whole, readFavorConfig().rule);
}

/** Why a sale has the `favorMoney` that it has: somebody has said so, or the shop's rule wipes off its change. */
export class SaleFavor {
  /** To let nothing off is a choice, too. */
  isTyped = false;
  /** What was meant by it, where that is more than a sum. */
  erasure?: Erasure = undefined;

  constructor(private readonly bill: SaleEditorStore) {
    makeObservable<this, 'takeOver'>(this, {
      isTyped: observable,
      isLess: computed,
      type: action,
      eraseAgain: action,
      forget: action,
      takeOver: action,
      wipeOff: action,
      takeUp: action,
    });
  }

  type(money: number) {
    this.bill.favorMoney = money;
    this.isTyped = true;
    this.erasure = undefined;
  }

  /** Somebody has taken back, in part or whole, what a saved sale was let off. */
  get isLess() {
    const { type, favorMoney } = this.bill;
    return type === 'edit' && this.isTyped && favorMoney < this.letOffThen;
  }

  /** What was let off just now is the end of the amount: at another price that is another sum. */
  noteErasure(mode: EraseModeName) {
    const { signedMoney, favorMoney } = this.bill;
    const goodsMoney = minus(Math.abs(signedMoney), favorMoney);
    this.erasure = { mode, goodsMoney, pieces: this.pieces };
  }

  private get pieces() {
    return JSON.stringify([...this.bill.details].map(([key, { num }]) => [key, num]));
  }

  /** The customer's name may have changed the price since. */
  eraseAgain() {
    const { erased } = this;
    if (erased !== undefined) this.bill.favorMoney = erased;
  }

  /** What the same ending of the amount lets off by now. */
  private get erased() {
    const { erasure, bill } = this;
    if (!erasure || bill.isDelivery) return undefined;
    const { mode, goodsMoney, pieces } = erasure;
    // A sum was named for those goods alone, and the end of their price isn't let off a part of them.
    if (pieces !== this.pieces && (mode === 'eraseTo' || bill.isLetOffGone)) return undefined;
    const money =
      mode === 'eraseTo'
        ? Math.max(0, minus(Math.abs(bill.signedMoney), goodsMoney))
        : eraseMoney(mode, bill.askedMoney);
    const most = Math.max(this.ownMost, bill.favorMoney);
    // Nothing is let off an older debt.
    const due = minus(bill.askedMoney, bill.buyer.repaidMoney);
    return bill.toPrice(Math.min(money, most, due));
  }

  /** What the payment will ask for, where somebody has let something off: the sum of the goods is another one. */
  get agreedMoney() {
    const { totalMoney, favorMoney, isOrder } = this.bill;
    if (!this.isTyped || !favorMoney || isOrder) return undefined;
    return minus(plus(totalMoney, favorMoney), this.erased ?? favorMoney);
  }

  /** As much as the user may let off himself. */
  private get ownMost() {
    const limit = Number(stores.commonStore.systemParam.favor_money_ceil) || 0;
    return mayWipeChangeOff() ? mostOffSale(limit, this.bill) : 0;
  }

  /** What was let off doesn't fit any more: the next opening may work it out again. */
  forget() {
    this.bill.favorMoney = 0;
    this.isTyped = false;
    this.erasure = undefined;
  }

  /** What the saved bill was let off, as far as that is for the goods that it still has. */
  private get letOffThen() {
    const { main, details } = this.bill.originData ?? {};
    const lines = this.bill.detailItems.map((line) => this.bill.detailItem(line));
    return savedLetOffLeft(main?.favorMoney ?? 0, details, lines);
  }

  /** Who may not let so much off himself leaves what a colleague had let off. */
  private takeOver() {
    const { bill, ownMost } = this;
    if (bill.favorMoney <= ownMost) return;
    const most = Math.max(ownMost, this.letOffThen);
    if (bill.favorMoney > most) bill.favorMoney = most;
  }

  /** Wipes the change off where the shop wants it so, unless the cashier has said how much. */
  wipeOff() {
    const { bill } = this;
    const { commonStore, userStore } = stores;
    const { enable, rule } = readFavorConfig();
    this.takeOver();
    if (bill.totalMoney < 0) this.forget();
    // A saved sale of which nothing was wiped off was paid to the cent.
    const isPaidInFull = bill.type === 'edit' && !bill.originData?.main.favorMoney;
    if ((this.isTyped && !bill.isLetOffGone) || bill.isOrder || isPaidInFull) return;
    if (!enable || !commonStore.hasPermission(Features.sale.wipeZero)) return;
    const amount = minus(bill.signedMoney, bill.verifySaleInfo.balance);
    const favor = bill.toPrice(autoFavorMoney(amount, rule));
    const ceiling = Number(commonStore.systemParam.favor_money_ceil) || 0;
    const isAllowed = !ceiling || favor <= ceiling || userStore.isBoss();
    const isWiped = !bill.isReturn && isAllowed;
    this.forget();
    if (isWiped) bill.favorMoney = favor;
    if (isWiped) bill.tracking.trackSaleRound(favorKind(rule), 'auto');
    else bill.tracking.recordSaleRoundAssignment('none', 'none', 0);
  }

  /** A bill is loaded that was left so. */
  takeUp({ main, draftNotes }: LoadedBill) {
    this.isTyped = draftNotes?.hasTypedFavor ?? isFavorTyped(main);
    this.erasure = draftNotes?.erasure;
  }
}
