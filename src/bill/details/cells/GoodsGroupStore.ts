import { makeAutoObservable, observableRef } from 'mobx';
import { getUrlFromAllByHeight } from '../../../components/picture/getUrlFromAllByHeight';
import { plus, times } from '../../../core/numbers/DecimalMath';
import { discountIn } from '../../../core/numbers/discount';
import { stores } from '../../../core/stores';
import { percentText } from '../../../core/texts/figureText';
import { moneyText } from '../../../core/texts/moneyText';
import { track } from '../../../core/usage/track';
import { givenShare } from '../../editor/shownShare';
import type { BillFullLine } from '../BillFullRecord';
import { badgeOf } from './badgeOf';

const sumOf = (lines: BillFullLine[], amount: (line: BillFullLine) => number) =>
  lines.reduce((sum, line) => plus(sum, amount(line)), 0);

export const unitOf = ({ vxCaption }: BillFullLine) =>
  vxCaption?.unit || stores.goodPropsStore.defUnit;

/** Which share of their price the goods were sold at; none where another price was agreed on. */
function shareOf({ price, realPrice }: BillFullLine) {
  const { salesPriceRoundoffMode, priceScale } = stores.commonStore;
  return givenShare(price, realPrice, salesPriceRoundoffMode, priceScale);
}

/** "100 × 80%", or what was agreed on. */
export function priceText(line: BillFullLine) {
  const share = stores.commonStore.billShowDiscount && shareOf(line);
  if (!share) return moneyText(line.realPrice);
  return `${moneyText(line.price)} × ${percentText(discountIn('percent', share))}`;
}

/** Whether the customer bought this colour and size before, where the shop looks at it. */
export const isBoughtBefore = ({ num, repFlag }: BillFullLine) =>
  stores.commonStore.salesSecondsaleCheck && num > 0 && Boolean(repFlag);

/** The lines of one style on a saved sale. */
export class GoodsGroupStore {
  constructor(
    public items: BillFullLine[],
    /** The lines are in sight. */
    public fold = false,
  ) {
    makeAutoObservable(this, { items: observableRef });
  }

  /** After the bill was loaded again. */
  setItems(items: BillFullLine[]) {
    this.items = items;
  }

  /** Stands for the group's picture, name, price and activity. */
  get template() {
    return this.items[0];
  }

  get isGift() {
    return this.template.realPrice === 0;
  }

  get showDiscount() {
    const isSame = this.items.every((line) => shareOf(line) === this.totalDiscount);
    return !this.isGift && stores.commonStore.billShowDiscount && isSame;
  }

  get totalNum() {
    return sumOf(this.items, ({ num }) => num);
  }

  get returnedNum() {
    return sumOf(this.items, ({ returnNum = 0 }) => returnNum);
  }

  get totalPrice() {
    return sumOf(this.items, ({ num, price }) => times(num, price));
  }

  get totalMoney() {
    return sumOf(this.items, ({ money }) => money);
  }

  get totalDiscount() {
    return shareOf(this.template);
  }

  get imageSource() {
    const { docId } = this.template.vxDocCaptions ?? {};
    return getUrlFromAllByHeight.getCoverFormDocVxCaption(docId);
  }

  get imageUrls() {
    return getUrlFromAllByHeight.originDocURLs(this.template.docId);
  }

  get unitName() {
    return unitOf(this.template);
  }

  get badge() {
    return badgeOf(this.template, this.totalNum);
  }

  get repFlag() {
    return this.items.some(isBoughtBefore);
  }

  toggle() {
    this.fold = !this.fold;
    track('UA_SALE_DETAILS_BTN', { text: `SPU-${this.fold ? '展开' : '收起'}` });
  }
}
