import type { ListParams } from '../../../components/list/ListBaseStore';
import { DateUtl } from '../../../core/numbers/DateUtl';
import { divide, minus, round, times } from '../../../core/numbers/DecimalMath';
import { stores } from '../../../core/stores';
import { percentText } from '../../../core/texts/figureText';
import { HIDDEN } from '../../../core/texts/hidden';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { inUnits } from '../../../core/texts/unitText';
import { badgeOf } from '../../details/cells/badgeOf';
import type { BillLineRow } from '../BillRow';
import { HistoryListStore } from '../HistoryListStore';
import { sortItems } from '../SortItem';
import type { LineDetail, LineHistoryRow } from './LineHistoryRow';

/** What a line came to in the end. */
const worthOf = ({ money, actualMoney = money }: BillLineRow) => actualMoney;

/** The lines of all bills of a kind one by one. */
export abstract class LineHistoryStore extends HistoryListStore<LineHistoryRow, BillLineRow> {
  constructor() {
    super(sortItems(['proDate', 'default'], ['billNo', 'billNo'], ['dresCode', 'dress_code']));
    this.pageSize = 15;
  }

  abstract readonly partyTitle: 'customer' | 'provider';
  protected abstract get maySeeParty(): boolean;
  protected abstract get maySeePrices(): boolean;

  protected override billNoCondition(billNo: string): ListParams {
    return { searchToken: billNo };
  }

  override get dataSource(): LineHistoryRow[] {
    return Array.from(this.rowsByKey.values(), (line) => this.rowOf(line));
  }

  private money(amount = 0) {
    return this.maySeePrices ? moneyText(amount) : HIDDEN;
  }

  /** A line without pieces has no price for one. */
  private unitPrice(line: BillLineRow) {
    const { priceScale } = stores.commonStore;
    const { num } = line;
    return this.money(Number(num) ? round(divide(worthOf(line), num), priceScale) : 0);
  }

  /** Goods with their list price, and all that was taken off it; returned ones with what was paid back. */
  private arithmetic(line: BillLineRow) {
    const { num, price, discount = 1, vxCaption } = line;
    const pieces = inUnits(num, vxCaption?.unit || stores.goodPropsStore.defUnit);
    const showsDiscount = stores.commonStore.billShowDiscount && this.maySeePrices;
    if (!price || !showsDiscount || num < 0 || badgeOf(line) === 'giftMark') {
      return `${pieces} × ${this.unitPrice(line)}`;
    }
    const factor = times(price, discount) === line.realPrice ? discount : 1;
    const percent = factor === 1 ? '' : ` × ${percentText(round(times(factor, 100), 2))}`;
    const change = minus(worthOf(line), times(times(num, price), factor));
    const adjustment = change && ` ${change < 0 ? '-' : '+'} ${this.money(Math.abs(change))}`;
    return `${pieces} × ${this.money(price)}${percent}${adjustment || ''}`;
  }

  private rowOf(line: BillLineRow): LineHistoryRow {
    const { vxCaption = {}, matchedTokens } = line;
    const { enableCheckMultiShopBill } = stores.commonStore;
    return {
      key: String(line.id),
      docId: line.docId,
      name: line.dresName ?? '',
      sku: [line.dresCode, vxCaption.colorId, vxCaption.sizeId].filter(Boolean).join(' '),
      billNo: line.billNo,
      bizDate: DateUtl.dateStr(line.proDate),
      comp: this.maySeeParty ? (vxCaption.compId ?? '') : HIDDEN,
      shop: enableCheckMultiShopBill ? (vxCaption.shopId ?? '') : '',
      mark: badgeOf(line),
      arithmetic: this.arithmetic(line),
      sum: this.money(worthOf(line)),
      matchedTokens: matchedTokens?.length
        ? matchedTokens
        : [this.searchToken || this.searchBillNo].filter(Boolean),
    };
  }

  /** Everything about one line, in groups. */
  detailDataSource(id: string): LineDetail[][] {
    const line = this.rowsByKey.get(id);
    if (!line) return [];
    const { vxCaption = {} } = line;
    const { enableCheckMultiShopBill, isClothesIndustry, spec1, spec2 } = stores.commonStore;
    const entry = (key: string, title: string, value: unknown): LineDetail => ({
      key,
      title,
      value: String(value ?? ''),
    });
    return [
      [
        ...(enableCheckMultiShopBill ? [entry('shopId', t('shop'), vxCaption.shopId)] : []),
        entry('dresCode', t('dress_code'), line.dresCode),
        entry('dresName', t('name'), line.dresName),
        entry('billNo', t('billNo'), line.billNo),
        entry('proDate', t('businessTime'), DateUtl.dateText(line.proDate)),
      ],
      [
        entry('colorId', isClothesIndustry ? spec1.name : t('spec'), vxCaption.colorId),
        ...(isClothesIndustry ? [entry('sizeId', spec2.name, vxCaption.sizeId)] : []),
        entry('num', t('num'), line.num),
        entry('money', t('unitPrice'), this.unitPrice(line)),
        entry('sum', t('subtotal'), this.money(worthOf(line))),
        entry('invNum', t('inventory'), line.invNum),
      ],
      [
        entry('compId', t(this.partyTitle), this.maySeeParty ? vxCaption.compId : HIDDEN),
        ...this.suppliersOf(line, entry),
        entry('createdBy', t('operator'), vxCaption.ownerIds || vxCaption.ownerId),
      ],
      [entry('rem', t('remark'), line.rem)],
    ];
  }

  protected suppliersOf(
    _line: BillLineRow,
    _entry: (key: string, title: string, value: unknown) => LineDetail,
  ): LineDetail[] {
    return [];
  }
}
