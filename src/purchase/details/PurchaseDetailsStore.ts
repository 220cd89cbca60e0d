import { action, makeAutoObservable, observable, observableRef } from 'mobx';
import { BillRecordType } from '../../bill/BillRecordType';
import { BillSubType } from '../../bill/BillSubType';
import { BillType } from '../../bill/BillType';
import { BillCopyAsOptions, PurchaseBillCopyAsOptions } from '../../bill/copyAs/BillCopyAsOptions';
import { copyAsTargets } from '../../bill/copyAs/copyAsTargets';
import type { BillFullLine, BillFullRecord } from '../../bill/details/BillFullRecord';
import { BillQueryApi } from '../../bill/history/BillQueryApi';
import { receivedMoney } from '../../bill/receivedMoney';
import { isReturn } from '../../bill/returnTags';
import { IconConfigs } from '../../components/icons/IconConfigs';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { DateUtl } from '../../core/numbers/DateUtl';
import { plus } from '../../core/numbers/DecimalMath';
import { Features } from '../../core/rights/Features';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { seesCosts } from '../../core/rights/seesCosts';
import { stores } from '../../core/stores';
import { HIDDEN } from '../../core/texts/hidden';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { REMOVED_GOODS } from '../PurchaseEditorStore';
import { readSupplierFigures } from '../readSupplierFigures';
import { type CommonCell, commonCellItems, shouldHideWhereValIsZeroKeys } from './commonCellItems';

const { purchase } = Features;
const { PURCHASE_BILL, PURCHASE_RETURN, TRANSFERS_BILL } = BillCopyAsOptions;
const { PrePayBill, OrderBill, BrandMallBill } = BillRecordType;
const DELETED = -1;
/** Up to so many lines are all in sight. */
const FEW_LINES = 10;

export const FooterOptionType = { print: 0, edit: 1, printTag: 2, sendBack: 3 } as const;

export const NaviOptionType = {
  copy: 1,
  cancellation: 2,
  modifyRecord: 3,
  shareH5: 4,
  printTag: 6,
  print: 7,
  copyAsTransfers: 9,
} as const;

export type GoodsEntry =
  | { type: 'sku' | 'details'; details: BillFullLine }
  | { type: 'spu'; num: number; totalMoney: number; template: BillFullLine };

const sumOf = (lines: BillFullLine[], field: 'num' | 'money') =>
  plus(0, ...lines.map((line) => line[field] ?? 0));

/** One saved purchase: everything that its page shows and offers. */
export class PurchaseDetailsStore {
  bill?: BillFullRecord = undefined;
  /** What is between the shop and whom by now: below 0 he is owed it. */
  private supplier = { id: 0, balance: 0 };
  readonly openStyles = observable.map<number, number>();
  private readonly loads = new NewestRequest();
  private readonly balances = new NewestRequest();

  constructor(readonly billId: number) {
    makeAutoObservable<this, 'loads' | 'balances'>(this, {
      bill: observableRef,
      openStyles: false,
      loads: false,
      balances: false,
      setData: action,
    });
  }

  private get main() {
    return this.bill?.main;
  }

  get isInvalidBill() {
    return this.main?.flag === -1;
  }

  get isReturn() {
    return Boolean(this.main && isReturn(BillType.PURCHASE, this.main));
  }

  get isCurrShopBill() {
    return this.main?.shopId === stores.commonStore.shopId;
  }

  get deletedSPUIds() {
    const lines = this.bill?.details ?? [];
    return lines.filter(({ shopSpuFlag }) => shopSpuFlag === DELETED).map((l) => l.tenantSpuId);
  }

  // --- Loading

  async loadBillDetails() {
    const request = BillQueryApi.loadOrderDetail({ isPend: 0, id: this.billId, wrapper: true });
    await this.loads.apply(request, ({ data }) => this.setData(data));
    // The bill can be read without it.
    this.loadBalance().catch(() => undefined);
  }

  private async loadBalance() {
    const { compId = 0 } = this.main ?? {};
    if (!(compId > 0) || !PermissionSvc.hasGeneralPermission(Generals.providerBalance)) return;
    await this.balances.apply(readSupplierFigures(compId, 0), ({ data }) => {
      this.supplier = { id: compId, balance: Number(data.balance) || 0 };
    });
  }

  setData(data: BillFullRecord) {
    const isFirst = !this.bill;
    this.bill = data;
    const lines = data.details ?? [];
    if (!isFirst || lines.length > FEW_LINES) return;
    for (const { tenantSpuId } of lines) this.openStyles.set(tenantSpuId, tenantSpuId);
  }

  /** After a change: the details and their row in the list follow. */
  async updateBillItem() {
    await this.loadBillDetails();
    stores.purchaseHistoryStore?.updateBill(Number(this.billId), BillSubType.PURCHASE);
  }

  shareBill() {
    return BillQueryApi.loadSharePurchaseBillInfo({ jsonParam: { id: this.billId } });
  }

  // --- What is shown

  get scanRemoveGoodsMoney(): number {
    const special = this.bill?.specials?.find(({ matCode }) => matCode === REMOVED_GOODS);
    return special?.money ?? 0;
  }

  get details(): GoodsEntry[] {
    const lines = this.bill?.details ?? [];
    if (stores.commonStore.goodsSelectionMode === 'SKU') {
      return lines.map((details) => ({ type: 'sku', details }));
    }
    const styles = new Map<number, BillFullLine[]>();
    for (const line of lines) {
      styles.set(line.tenantSpuId, [...(styles.get(line.tenantSpuId) ?? []), line]);
    }
    return [...styles.values()].flatMap((own): GoodsEntry[] => [
      {
        type: 'spu',
        num: sumOf(own, 'num'),
        totalMoney: sumOf(own, 'money'),
        template: own[0],
      },
      ...own.map((details) => ({ type: 'details' as const, details })),
    ]);
  }

  get commonDataSource() {
    const seesSupplier = PermissionSvc.hasGeneralPermission(Generals.provider);
    return commonCellItems.filter(({ key }) => {
      if (key === 'compId') return seesSupplier;
      if (key === 'prepaid') return Boolean(this.main?.prepaid);
      return key !== 'scanRemoveGoodsMoney' || this.scanRemoveGoodsMoney !== 0;
    });
  }

  get dataSource(): (CommonCell | GoodsEntry)[] {
    if (!this.main) return [];
    const isShown = ({ key }: CommonCell) => {
      const canBeEmpty = key === 'totalNum' || shouldHideWhereValIsZeroKeys.includes(key ?? '');
      return !canBeEmpty || Number(this.valueOf(key) ?? 0) !== 0;
    };
    return [...this.commonDataSource.filter(isShown), ...this.details];
  }

  private get paidMoney() {
    const payMoney = this.bill?.fin?.payMoney;
    return payMoney === undefined ? undefined : receivedMoney({ ...this.main, payMoney });
  }

  /** The figure behind a cell, also where it isn't shown to the user. */
  valueOf(key = ''): string | number | undefined {
    if (key === 'payMoney') return this.paidMoney;
    if (key === 'scanRemoveGoodsMoney') return this.scanRemoveGoodsMoney;
    // Another supplier may stand on the bill since.
    if (key === 'supplierBalance')
      return this.supplier.id === this.main?.compId ? this.supplier.balance : 0;
    return this.main?.[key as 'totalMoney'];
  }

  cellValue(key = '') {
    const { main } = this;
    if (key === 'scanRemoveGoodsMoney') return seesCosts() ? this.scanRemoveGoodsMoney : HIDDEN;
    if (key === 'compId') return main?.vxCaption?.compId || t('withoutProvider');
    if (key === 'proDate') return main ? DateUtl.dateText(main.proDate) : '';
    if (key === 'createdDate') return main ? DateUtl.dateTimeText(main.createdDate) : '';
    return main?.vxCaption?.[key] ?? this.valueOf(key) ?? '';
  }

  /** A cell as it is read, with the title that fits its value. */
  textOf({ key, titleI18nKey, isAbs, isMoney, dynamicTitleI18nKey }: CommonCell) {
    const value = Number(this.valueOf(key)) || 0;
    // What wasn't paid yet of a return is still to be returned.
    const direction = value || (isMoney ? Number(this.main?.totalMoney) : 0);
    const title = dynamicTitleI18nKey?.(direction) ?? titleI18nKey;
    if (isMoney && !seesCosts()) return { title, text: HIDDEN };
    if (isMoney) return { title, text: moneyText(isAbs ? Math.abs(value) : value) };
    return { title, text: String(isAbs ? Math.abs(value) : this.cellValue(key)) };
  }

  get footerSumItem() {
    const { totalNum = 0, totalMoney = 0 } = this.main ?? {};
    return { totalNum, totalMoney: seesCosts() ? totalMoney : HIDDEN };
  }

  get footerSumDetailsItems() {
    const { purNum = 0, purMoney = 0, backNum = 0, backMoney = 0 } = this.main ?? {};
    const money = (amount: number) => (seesCosts() ? String(amount) : HIDDEN);
    return [
      { title: t('inGoods'), value: String(purNum) },
      { title: t('inGoodsMoney'), value: money(purMoney) },
      { title: t('returnno'), value: String(backNum) },
      { title: t('returnGoodsMoney'), value: money(backMoney) },
    ];
  }

  toggleStyle(spuId: number) {
    if (!this.openStyles.delete(spuId)) this.openStyles.set(spuId, spuId);
  }

  // --- What is offered

  get footerOptions() {
    const { main } = this;
    if (main?.flag !== 1) return [];
    const { print, printTag, edit, sendBack } = FooterOptionType;
    // What only went back needs no labels.
    const hasGoods = this.bill?.details?.some(({ num }) => num > 0);
    const isFixed = main.srcType === PrePayBill || main.srcType === OrderBill;
    const canEdit = !isFixed && PermissionSvc.hasPermission(purchase.update);
    const ticket = { title: t('printTicket'), type: print, iconConfig: IconConfigs.printRed };
    const labels = { title: t('printCode'), type: printTag, iconConfig: IconConfigs.printRed };
    const back = { title: t('refundGoods'), type: sendBack, iconConfig: IconConfigs.rollback };
    return [
      hasGoods ? labels : ticket,
      ...(hasGoods && this.copyAsOptions.includes(PURCHASE_RETURN) ? [back] : []),
      ...(canEdit ? [{ title: t('edit'), type: edit, iconConfig: IconConfigs.billEditRed }] : []),
    ];
  }

  get navOptions() {
    const { main } = this;
    if (!main || main.srcType === PrePayBill) return [];
    const { shareH5, copy, cancellation, modifyRecord, print, copyAsTransfers } = NaviOptionType;
    const { billShare, billInvalid, copyAsTransfer } = IconConfigs;
    const isValid = !this.isInvalidBill;
    const may = PermissionSvc.hasPermission;
    const [canCopy, canTransfer] = [PURCHASE_BILL, TRANSFERS_BILL].map(
      (option) => copyAsTargets([option], this.bill?.details).length > 0,
    );
    const all = [
      [isValid && may(purchase.purchaseShare), shareH5, t('share'), billShare],
      [canCopy, copy, t('copyBill'), IconConfigs.copy],
      [isValid && may(purchase.invalidate), cancellation, t('voidBill'), billInvalid],
      [may(purchase.adjustRecord), modifyRecord, t('changeRecord'), IconConfigs.modifyRecord],
      [main.flag === 1, print, t('printTicket'), IconConfigs.print],
      [canTransfer, copyAsTransfers, t('copyAsTransfers'), copyAsTransfer],
    ] as const;
    return all
      .filter(([isOffered]) => isOffered)
      .map(([, type, title, iconConfig]) => ({ type, title, iconConfig }));
  }

  get copyAsOptions() {
    const srcType = this.main?.srcType;
    const isFixed = srcType === BrandMallBill || srcType === PrePayBill;
    return !this.main || isFixed
      ? []
      : copyAsTargets(PurchaseBillCopyAsOptions, this.bill?.details);
  }
}
