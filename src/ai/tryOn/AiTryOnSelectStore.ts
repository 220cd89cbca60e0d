import { action, makeObservable, observable, runInAction } from 'mobx';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import type { ListParams } from '../../components/list/ListBaseStore';
import { AppStorage } from '../../core/AppStorage';
import type { Json } from '../../core/Json';
import { goodsFilterParams } from '../../goods/filter/goodsFilterParams';
import { goodsFilters } from '../../goods/filter/goodsFilters';
import type { GoodsRow } from '../../goods/GoodsRow';
import { CommonGoodsSelectionStore } from '../../goods/picker/CommonGoodsSelectionStore';
import { AiTryOnApi } from './AiTryOnApi';
import { MAX_SELECTION, PAGE_SIZE, SHARE, STORAGE_KEY_SHOW_PRICE } from './AiTryOnConstants';
import { shareAddress } from './shareAddress';

const FILTERS = [
  'brandId',
  'date',
  'provider',
  'season',
  'colorIds',
  'sizeIds',
  'salePrice',
  'special',
  'hiddenZeroStockNum',
];

/** The goods that customers may try on, and which of them the next share has. */
export class AiTryOnSelectStore extends CommonGoodsSelectionStore {
  override pageSize = PAGE_SIZE;
  /** Customers see what the goods cost. */
  showsPrice = true;
  /** Credits that are left; nothing until they are known. */
  balance?: number = undefined;

  constructor() {
    super({});
    makeObservable(this, { showsPrice: observable, balance: observable, setShowsPrice: action });
  }

  get firstSelected(): GoodsRow | undefined {
    return this.ticked.rows[0];
  }

  /** Whether one more would be too many. */
  isFullFor(goods: GoodsRow) {
    return !this.ticked.has(goods) && this.ticked.size >= MAX_SELECTION;
  }

  override toggle(goods: GoodsRow) {
    if (!this.isFullFor(goods)) super.toggle(goods);
  }

  // --- Settings and credits

  async loadShowsPrice() {
    const kept = await AppStorage.load({ key: STORAGE_KEY_SHOW_PRICE }).catch(() => 1);
    this.setShowsPrice(Number(kept) === 1, false);
  }

  setShowsPrice(showsPrice: boolean, isKept = true) {
    this.showsPrice = showsPrice;
    if (!isKept) return;
    const data = Number(showsPrice);
    AppStorage.save({ key: STORAGE_KEY_SHOW_PRICE, data }).catch(() => undefined);
  }

  async loadBalance() {
    const { data } = await AiTryOnApi.fetchAccount();
    runInAction(() => {
      this.balance = data.balance;
    });
  }

  /** The card that opens the fitting room with the chosen goods. */
  async prepareShareParam(
    miniProgramType: string,
    imageUrl: string,
    localImagePath: string,
    maxFittingCount: number,
    maxFittingCountPerCustomer: number,
  ) {
    const { keys } = this.ticked;
    if (!keys.length) throw new Error('NO_SELECTION');
    const limits = [maxFittingCount, maxFittingCountPerCustomer] as const;
    const [share, config] = await Promise.all([
      AiTryOnApi.genShareId(keys, Number(this.showsPrice), 0, ...limits),
      AiTryOnApi.fetchConfig(),
    ]);
    return {
      title: SHARE.CARD_TITLE_TPL.replace('%d', String(keys.length)),
      desc: SHARE.DESC,
      path: `${SHARE.PATH_BASE}?shareId=${encodeURIComponent(share.data.shareId)}`,
      userName: config.data.userName || SHARE.FALLBACK_USER_NAME,
      webpageUrl: shareAddress(share.data),
      thumbImageUrl: imageUrl || SHARE.THUMB_URL,
      miniProgramType,
      hdImageDataFilePath: localImagePath,
    };
  }

  // --- The list

  override get slideFilterDataSource(): SlideFilterItem[] {
    const known = goodsFilters();
    return FILTERS.flatMap((key) => known.find((item) => item.key === key) ?? []);
  }

  override slideFilterChanged(values: Json) {
    this.slideFilterParams = goodsFilterParams(values);
  }

  /** Services and special kinds aren't worn. */
  override formData() {
    const { servFlag, osmFlag, ...params } = super.formData();
    return params;
  }

  override executeRequest(params: ListParams) {
    return AiTryOnApi.fetchGoodsList({ ...params, searchSum: 0 });
  }
}
