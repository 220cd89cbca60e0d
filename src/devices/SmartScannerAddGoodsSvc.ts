import { AppAlert } from '../components/popup/AppAlert';
import { Toast } from '../components/popup/Toast';
import { t } from '../core/texts/i18n';
import type { GoodsItem } from '../db/GoodsItem';
import { isCancel } from '../net/isCancel';
import { afterPaint } from '../platform/afterPaint';
import { findScannedGoods } from './findScannedGoods';
import { OperationSounds } from './OperationSounds';
import { openScannedBill } from './openScannedBill';
import { refuseCode } from './refuseCode';
import { SmartScannerSvc } from './SmartScannerSvc';
import { scannedGoods } from './scannedGoods';

/** Rejects with the reason why the goods can't be added; without a message nothing is shown. */
type Add = (goodsItem: GoodsItem) => Promise<void>;

/** Tells whether it knew what to do with a code that no goods have. */
export type TakeOther = (code: string) => Promise<boolean>;

/** Hands the goods of scanned codes to one bill editor and tells the user what came of it. */
export class SmartScannerAddGoodsSvc {
  private key?: symbol;
  private handler?: Add;
  private takeOther?: TakeOther;
  /** One code at a time, in their order: what is on the bill counts when the next is checked. */
  private last: Promise<unknown> = Promise.resolve();
  /** They are named once they are seen on the bill, unless another code has its answer by then. */
  private added?: GoodsItem;

  start(handler: Add, pageKey?: string, takeOther?: TakeOther) {
    this.stop();
    this.handler = handler;
    this.takeOther = takeOther;
    this.key = SmartScannerSvc.addObserver(this.read, pageKey);
  }

  /** Also for codes that were scanned on a page over the bill. Tells whether `takeOther` knew the code. */
  read = async (code: string) => {
    const { handler } = this;
    if (!handler) return false;
    const added = this.last.then(() => this.add(code, handler));
    this.last = added;
    return added;
  };

  /** Does something to the bill when all goods scanned so far are on it. Later codes wait. */
  betweenCodes<Result>(work: () => Promise<Result>): Promise<Result> {
    const done = this.last.then(work);
    this.last = done.then(
      () => undefined,
      () => undefined,
    );
    return done;
  }

  /** Codes that were scanned before still go onto the bill. */
  stop() {
    if (this.key) SmartScannerSvc.removeObserver(this.key);
    this.key = undefined;
  }

  private async add(code: string, handler: Add) {
    try {
      const goodsItem = await findScannedGoods(code);
      if (!goodsItem) {
        this.added = undefined;
        if (await openScannedBill(code)) return false;
        if (await this.takeOther?.(code)) return true;
        OperationSounds.playAddMatFailureSound();
        Toast.dismiss();
        AppAlert.alert(t('noMatchResult'), scannedGoods.notFound(code));
        return false;
      }
      await handler(goodsItem);
      this.added = goodsItem;
      afterPaint(() => {
        if (this.added === goodsItem) scannedGoods.confirm(goodsItem);
      });
      OperationSounds.playAddMatSuccessSound();
    } catch (error) {
      const { message } = error as Error;
      if (!message || isCancel(error)) return false;
      this.added = undefined;
      refuseCode(message);
    }
    return false;
  }
}
