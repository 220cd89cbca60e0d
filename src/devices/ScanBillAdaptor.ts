import { makeObservable, observableRef, runInAction } from 'mobx';
import { numOnBill } from '../bill/editor/exceedsStock';
import { ScanAdaptor } from '../components/scan/ScanAdaptor';
import { t } from '../core/texts/i18n';
import { listed } from '../core/texts/punctuation';
import { inUnits } from '../core/texts/unitText';
import type { GoodsItem } from '../db/GoodsItem';
import { findScannedGoods } from './findScannedGoods';
import { OperationSounds } from './OperationSounds';
import { inPlaceOf, openScannedBill } from './openScannedBill';
import type { TakeOther } from './SmartScannerAddGoodsSvc';
import { scannedGoods } from './scannedGoods';

/** Reads the codes of goods with the camera and hands the goods to a bill editor. */
export class ScanBillAdaptor extends ScanAdaptor<GoodsItem> {
  private readsLinks = false;
  private last?: GoodsItem = undefined;

  constructor(
    private readonly bill: Parameters<typeof numOnBill>[0],
    private readonly takeOther?: TakeOther,
  ) {
    super('barcode');
    makeObservable<this, 'last'>(this, { last: observableRef });
  }

  /** Its word is gone after a second, when many a one still looks for the next code. */
  override describeLast() {
    const { bill, last } = this;
    if (!last) return '';
    const { code, name, colorName = '', sizeName = '', unitName } = last;
    const num = inUnits(numOnBill(bill, last), unitName);
    const goods = [`[${code}] ${name}`, colorName, sizeName].filter(Boolean);
    return [listed(goods, '，'), t('soManyOnBill', { num })].join('\n');
  }

  /** What else there is to read, such as cards, comes as QR codes. */
  override async initSetup() {
    await super.initSetup();
    this.readsLinks = this.enableBothCode;
    this.enableBothCode ||= Boolean(this.takeOther);
  }

  /** Many a label has its maker's page beside the bar code. */
  override ignores(code: string) {
    return !this.readsLinks && /^https?:/i.test(code);
  }

  override async parse(code: string) {
    let goodsItem: GoodsItem | undefined;
    try {
      goodsItem = await findScannedGoods(code);
    } catch (error) {
      // Whoever declined something himself goes on scanning.
      if ((error as Error).message) throw error;
      return true;
    }
    if (!goodsItem) {
      if (await openScannedBill(code, inPlaceOf(this))) return false;
      if (await this.takeOther?.(code)) return true;
      OperationSounds.playAddMatFailureSound();
      throw new Error(scannedGoods.notFound(code));
    }
    const goesOn = (await this.resultCb?.(goodsItem)) ?? false;
    runInAction(() => {
      this.last = goodsItem;
    });
    scannedGoods.confirm(goodsItem);
    OperationSounds.playAddMatSuccessSound();
    return goesOn;
  }
}
