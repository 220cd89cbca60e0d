import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { BillResult } from '../../bill/editor/BillResult';
import { withConsent } from '../../bill/refund/withConsent';
import { withLoading } from '../../components/popup/withLoading';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { DateUtl } from '../../core/numbers/DateUtl';
import { plus, times } from '../../core/numbers/DecimalMath';
import { getCreateSpuPaySetting } from '../../core/parameters/getCreateSpuPaySetting';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { GoodsQuery } from '../../db/GoodsQuery';
import { ProviderQuery } from '../../db/ProviderQuery';
import { priceField } from '../../goods/editor/GoodsDetail';
import { sightOfPrice } from '../../goods/editor/goodsRights';
import type { ChosenSpec } from '../../goods/specs/ColorSizeStore';
import { SupplierPayment } from '../SupplierPayment';
import type { BoundGoods, ScanPreview, StyleRecord } from '../scan/ScanPreview';
import { isBillChanged, ScanStorageApi } from '../scan/ScanStorageApi';
import { storedResult } from '../scan/storedResult';
import { tellStored } from '../scan/tellStored';
import { supplierTotal } from '../supplierTotal';
import { mayNameSuppliers } from '../ticket/TicketSupplier';

/** Stands for a colour or size that nobody could read yet. */
const UNREAD = -1;
const FROM_TICKET = 15;
const LOOKED_UP_AFTER_MS = 250;

export interface OcrLine {
  colorId: number;
  color: string;
  sizeId: number;
  size: string;
  num: number;
  price: number;
}

const isComplete = ({ colorId, sizeId }: OcrLine) => colorId !== UNREAD && sizeId !== UNREAD;

/** A style that was read. Its lines are changed one by one: two equal ones stay two. */
export class OcrStyle {
  name: string;
  code: string;
  docId: string;
  /** Goods of the shop that have the code. */
  local?: BoundGoods = undefined;
  isRemoved = false;
  lines: OcrLine[];
  /** What was typed of one style never ends the question for another. */
  readonly lookup = new NewestRequest();
  private waiting?: Promise<void> = undefined;

  constructor(readonly record: StyleRecord) {
    this.name = record.dresName || record.providerStyleName;
    this.code = record.localDresCode || record.providerStyleCode;
    this.docId = record.docId ?? '';
    this.lines = record.colorSizeDetails.map(
      ({ colorId, color, sizeId, size, num, price = 0 }) => ({
        colorId: colorId || UNREAD,
        color,
        sizeId: sizeId || UNREAD,
        size,
        num,
        price,
      }),
    );
    makeAutoObservable<OcrStyle, 'waiting'>(this, {
      record: false,
      lookup: false,
      waiting: false,
      local: observableRef,
    });
  }

  get num() {
    return plus(0, ...this.lines.map(({ num }) => num));
  }

  get money() {
    return plus(0, ...this.lines.map(({ num, price }) => times(num, price)));
  }

  change(fields: Partial<Pick<OcrStyle, 'name' | 'docId' | 'isRemoved'>>) {
    Object.assign(this, fields);
  }

  changeLine(line: OcrLine, fields: Partial<OcrLine>) {
    Object.assign(line, fields);
  }

  editCode(code: string) {
    this.code = code.trim();
    this.waiting = this.syncGoodWithCode().catch(() => undefined);
  }

  /** The import waits until it is known whose code was typed. */
  async settled() {
    await this.waiting;
  }

  async syncGoodWithCode() {
    await this.lookup.run(async (isNewest) => {
      await new Promise((resolve) => setTimeout(resolve, LOOKED_UP_AFTER_MS));
      if (!isNewest()) return;
      const goods = this.code ? await GoodsQuery.getGoodsWithCode(this.code) : undefined;
      if (isNewest()) this.bindLocalSpu(goods as BoundGoods | undefined);
    });
  }

  /** The pieces go to these goods; without them the style is again what was read. */
  bindLocalSpu(goods?: BoundGoods) {
    const { record } = this;
    if (goods || this.local) {
      this.name = goods?.name || record.providerStyleName;
      this.docId = goods?.docId || record.docId || '';
    }
    this.local = goods;
  }

  private get hasUnread() {
    return !this.lines.every(isComplete);
  }

  addNewSKU() {
    if (this.hasUnread) throw new Error(t('pleaseCompleteSpec'));
    const spec = { colorId: UNREAD, color: '', sizeId: UNREAD, size: '' };
    this.lines.push({ ...spec, num: 0, price: this.lines[0]?.price ?? 0 });
  }

  choose(line: OcrLine, kind: 'color' | 'size', { codeValue, codeName, name }: ChosenSpec) {
    const spec = codeName || name;
    Object.assign(
      line,
      kind === 'color'
        ? { colorId: Number(codeValue), color: spec }
        : { sizeId: Number(codeValue), size: spec },
    );
  }

  deleteSKU(line: OcrLine) {
    this.lines = this.lines.filter((one) => one !== line);
  }

  /** The shop's goods that get the pieces. */
  private get goodsId() {
    const { record, code, local } = this;
    return local?.tenantSpuId ?? (code === record.localDresCode && record.localTenantSpuId);
  }

  /** It becomes goods that nobody can sell before they have a price. */
  get isUnpriced() {
    const { record } = this;
    const key = priceField(stores.commonStore.sellingPriceType);
    const isNew = !this.goodsId && Number(record.isStrictMatch) !== 1;
    return isNew && PermissionSvc.hasPermission(sightOfPrice[key]) && !Number(record[key]);
  }

  form() {
    const { record, name, code, docId, lines, goodsId } = this;
    const { localTenantSpuId, ...fields } = record;
    return {
      ...fields,
      dresName: name,
      dresCode: code,
      docId,
      money: this.money,
      num: this.num,
      ...(goodsId && { localTenantSpuId: goodsId }),
      // Goods that are known only get the pieces, whatever code was typed.
      ...((goodsId || Number(record.isStrictMatch) === 1) && { updateSpuFlag: 0 }),
      colorSizeDetails: lines.map((line) => ({ ...line, money: times(line.num, line.price) })),
    };
  }
}

/** A photographed ticket, read by the server, before its goods are in stock. */
export class OcrStorageStore {
  styles: OcrStyle[] = [];
  provider?: { id: number; name: string } = undefined;
  private isProviderKnown = false;
  state: 'reading' | 'read' | 'failed' = 'reading';
  /** Which bill the ticket is, as it was read. */
  private source: Pick<ScanPreview, 'ocrTicketId' | 'billVer'> = {};
  /** What the supplier's bill says of its money. */
  private said: Pick<ScanPreview, 'favorMoney' | 'otherCost' | 'paidMoney' | 'prepaid'> = {};
  readonly payment = new SupplierPayment({
    total: () => this.totalMoney,
    said: () => this.said,
    supplierId: () => this.provider?.id,
    date: () => DateUtl.currentDate(),
  });
  private telling?: Promise<void>;
  private readonly saveKey: SaveKey;

  constructor(
    readonly type: 'sync' | 'async',
    readonly id = -1,
    readonly docId = '',
  ) {
    const tell = () => {
      this.telling = tellStored(false);
    };
    this.saveKey = new SaveKey(`ticket ${type} ${id} ${docId}`, tell, { isUnique: true });
    makeAutoObservable<OcrStorageStore, 'telling' | 'saveKey' | 'source' | 'said'>(this, {
      type: false,
      id: false,
      docId: false,
      telling: false,
      saveKey: false,
      source: false,
      payment: false,
      said: observableRef,
      styles: observableRef,
      provider: observableRef,
    });
  }

  async load() {
    await this.saveKey.checkFormer();
    await this.read();
  }

  private async read() {
    const { data } = await (this.type === 'async'
      ? ScanStorageApi.loadAIStoragePreData({ id: this.id })
      : ScanStorageApi.loadOrcStoragePreData({ docId: this.docId })
    ).catch((error) => {
      runInAction(() => {
        this.state = 'failed';
      });
      throw error;
    });
    await this.dealDetails(data);
  }

  private async dealDetails({ details = [], ocrTicketId, billVer, compId, ...said }: ScanPreview) {
    const provider = compId ? await ProviderQuery.getProviderWithID(compId) : undefined;
    runInAction(() => {
      this.source = { ocrTicketId, billVer };
      this.said = said;
      this.payment.accounts.close();
      this.isProviderKnown = provider?.flag === 1;
      if (provider?.flag === 1) this.provider = { id: provider.id, name: provider.name };
      // Who may not know the suppliers takes in for the one that the server names.
      else if (compId && !provider && !mayNameSuppliers()) this.provider = { id: compId, name: '' };
      this.styles = details.map((record) => new OcrStyle(record));
      this.state = details.length ? 'read' : 'failed';
    });
  }

  /** The wholesaler is known, and only who may change suppliers says that he is another one. */
  get keepsProvider() {
    return this.isProviderKnown && !PermissionSvc.hasPermission(Features.provider.update);
  }

  setProvider(provider: { id: number; name: string }) {
    this.provider = provider;
  }

  private get kept() {
    return this.styles.filter(({ isRemoved }) => !isRemoved);
  }

  get totalNum() {
    return plus(0, ...this.kept.map(({ num }) => num));
  }

  private get goodsMoney() {
    return plus(0, ...this.kept.map((style) => style.money));
  }

  /** What he lets off, or adds. A discount on more goods than are left would make him pay. */
  get extras() {
    const { favorMoney = 0, otherCost = 0 } = this.said;
    return { favorMoney: favorMoney > Math.abs(this.goodsMoney) ? 0 : favorMoney, otherCost };
  }

  get totalMoney() {
    return supplierTotal(this.goodsMoney, this.extras);
  }

  formData(isPaid = false) {
    const { kept, provider, source, docId, totalNum, totalMoney, extras, payment } = this;
    const sign = this.goodsMoney < 0 ? -1 : 1;
    const { stoppedNote } = payment.accounts;
    if (isPaid && stoppedNote) throw new Error(stoppedNote);
    const { ocrTicketId, billVer } = source;
    // Nobody is asked for what he isn't shown: whether it can do without is the server's to say.
    if (!provider && mayNameSuppliers()) throw new Error(t('selectProvider'));
    const details = kept.map((style) => style.form()).filter(({ num }) => num);
    if (!details.length) throw new Error(t('nonBillCantSave'));
    if (!kept.every(({ lines }) => lines.every(isComplete))) {
      throw new Error(t('pleaseCompleteSpec'));
    }
    const { shops, shopId } = stores.commonStore;
    const group = String(shops.find(({ id }) => id === shopId)?.spuGroups ?? '').split(',')[0];
    const setting = getCreateSpuPaySetting(stores.commonStore);
    return {
      compId: provider?.id,
      srcType: FROM_TICKET,
      totalNum,
      totalMoney,
      favorMoney: sign * extras.favorMoney + 0,
      otherCost: sign * extras.otherCost + 0,
      details,
      ...(isPaid && payment.form),
      ...(ocrTicketId ? { ocrTicketId } : { docId }),
      ...(billVer !== undefined && { billVer }),
      ...(group && { spuGroup: group }),
      ...(setting && { create_spu_pay_setting: setting }),
    };
  }

  /** The codes of new goods that have no sale price yet. */
  async findUnpriced() {
    await Promise.all(this.kept.map((style) => style.settled()));
    return this.kept.filter(({ isUnpriced }) => isUnpriced).map(({ code }) => code);
  }

  private resultOf(isPaid: boolean) {
    const { totalNum, totalMoney, provider, payment } = this;
    const date = DateUtl.currentDate();
    const isReturn = this.goodsMoney < 0;
    const supplier = provider?.name;
    return storedResult({ totalNum, totalMoney, date, supplier, isReturn, payment, isPaid });
  }

  /** Puts the goods into stock, once however often it is tried. */
  async submit(isPaid = false) {
    await Promise.all(this.kept.map((style) => style.settled()));
    const form = this.formData(isPaid);
    const result = this.resultOf(isPaid);
    try {
      const save = (consent?: string) =>
        this.saveKey.save((hashKey) => {
          const jsonParam = { ...form, hashKey, ...(consent && { consent }) };
          return ScanStorageApi.commitOrcStorageData({ jsonParam, hashKey });
        });
      const { data } = await withConsent((consent) => withLoading(() => save(consent)));
      await this.telling;
      const { val, billNo } = data;
      return Object.assign(new BillResult(), result, { val, billNo });
    } catch (error) {
      if (!isBillChanged(error)) throw error;
      await this.read();
      throw new Error(t('scanBillChanged'));
    }
  }
}
