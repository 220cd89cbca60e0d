import type { ListParams } from '../../../components/list/ListBaseStore';
import { DateUtl } from '../../../core/DateUtl';
import { divide, round } from '../../../core/DecimalMath';
import { t } from '../../../core/i18n';
import { moneyText } from '../../../core/moneyText';
import { spaced } from '../../../core/punctuation';
import { stores } from '../../../core/stores';
import type { BillLineRow } from '../BillRow';
import { HIDDEN, HistoryListStore } from '../HistoryListStore';
import { sortItems } from '../SortItem';
import type { LineDetail, LineHistoryRow } from './LineHistoryRow';

const GIFT_LINE = 2;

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
    return Array.from(this.datas.values(), (line) => this.rowOf(line));
  }

  private money(amount = 0) {
    return this.maySeePrices ? moneyText(amount) : HIDDEN;
  }

  /** A line without pieces has no price for one. */
  private unitPrice({ money = 0, num }: BillLineRow) {
    const { priceScale } = stores.commonStore;
    return this.money(Number(num) ? round(divide(money, num), priceScale) : 0);
  }

  private rowOf(line: BillLineRow): LineHistoryRow {
    const { vxCaption = {}, matchedTokens } = line;
    const { enableCheckMutilShopBill } = stores.commonStore;
    return {
      key: String(line.id),
      docId: line.docId?.split(',')[0],
      name: line.dresName ?? '',
      sku: [line.dresCode, vxCaption.colorId, vxCaption.sizeId].filter(Boolean).join(' '),
      billNo: line.billNo,
      bizDate: DateUtl.dateStr(line.proDate),
      comp: this.maySeeParty ? (vxCaption.compId ?? '') : HIDDEN,
      shop: enableCheckMutilShopBill ? (vxCaption.shopId ?? '') : '',
      isGift: Number(line.typeId) === GIFT_LINE,
      num: spaced(line.num, vxCaption.unit || stores.goodPropsStore.defUnit),
      price: this.unitPrice(line),
      sum: this.money(line.money),
      matchedTokens: matchedTokens?.length
        ? matchedTokens
        : [this.searchToken || this.searchBillNo].filter(Boolean),
    };
  }

  /** Everything about one line, in groups. */
  detailDetaSource(id: string): LineDetail[][] {
    const line = this.datas.get(id);
    if (!line) return [];
    const { vxCaption = {} } = line;
    const { enableCheckMutilShopBill, isClothesIndustry, spec1, spec2 } = stores.commonStore;
    const entry = (key: string, title: string, value: unknown): LineDetail => ({
      key,
      title,
      value: String(value ?? ''),
    });
    return [
      [
        ...(enableCheckMutilShopBill ? [entry('shopId', t('shop'), vxCaption.shopId)] : []),
        entry('dresCode', t('dress_code'), line.dresCode),
        entry('dresName', t('name'), line.dresName),
        entry('billNo', t('billNo'), line.billNo),
        entry('proDate', t('businessTime'), DateUtl.dateStr(line.proDate)),
      ],
      [
        entry('colorId', isClothesIndustry ? spec1.name : t('spec'), vxCaption.colorId),
        ...(isClothesIndustry ? [entry('sizeId', spec2.name, vxCaption.sizeId)] : []),
        entry('num', t('num'), line.num),
        entry('money', t('unitPrice'), this.unitPrice(line)),
        entry('sum', t('subtotal'), this.money(line.money)),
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
