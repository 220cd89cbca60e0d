import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { againLater } from '../../core/loading/loadAgain';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import type { KZError } from '../../net/KZError';
import { periodText } from '../periodText';
import type { ReportOpener } from '../ReportScopeStore';
import { firstShops, loadShopItems, type ShopItem } from '../shopFilter';
import { CompareChooseMode, DateChooseMode } from '../statisticsConstants';
import type { Diary } from './Diary';
import { DiarySvc } from './DiarySvc';
import { comparisonItems } from './diaryItems';

export interface DiaryChoice {
  startDate: string;
  endDate: string;
  mode: DateChooseMode;
  compareMode: CompareChooseMode;
  /** "-1" for all shops, otherwise their ids joined with ",". */
  selectedShopIds: string;
}

/** However many sales are reported at once, the figures are asked for once in this time. */
const QUIET_MS = 500;

const { diary } = Features;

const CONTENTS: { key: string; title: TextKey; right: string }[] = [
  { key: 'sales', title: 'sales', right: diary.sale },
  { key: 'customer', title: 'customers', right: diary.customer },
  { key: 'goods', title: 'goods', right: diary.goods },
  { key: 'profit', title: 'netProfit', right: diary.profit },
];

/** What the diary shows: a period beside another one, of one shop or several. */
export class DiaryTabStore implements DiaryChoice {
  selectedShopIds = firstShops();
  startDate = DateUtl.currentDate();
  endDate = DateUtl.currentDate();
  mode = DateChooseMode.day;
  compareMode = CompareChooseMode.chain;
  modeData?: Diary = undefined;
  customData?: Diary = undefined;
  isRefresh = false;
  /** The shops to choose from; none where there is no choice. */
  shopItems: ShopItem[] = [];
  /** Why there are no figures yet. */
  loadError = '';

  lastQueryWithModeDate = 0;
  private highlighted = '';
  /** What the user chose last, while its figures are still under way. */
  private wanted?: DiaryChoice;
  private makeUp?: ReturnType<typeof setTimeout>;
  private today = DateUtl.currentDate();
  private readonly queries = new NewestRequest();

  constructor() {
    makeAutoObservable<this, 'wanted' | 'makeUp' | 'queries'>(
      this,
      {
        modeData: observableRef,
        customData: observableRef,
        lastQueryWithModeDate: false,
        wanted: false,
        makeUp: false,
        queries: false,
      },
      { autoBind: true },
    );
  }

  /** The sections that the user may see. */
  get contentItems() {
    return CONTENTS.filter(({ right }) => stores.commonStore.hasPermission(right)).map(
      ({ key, title }) => ({ key, title: t(title) }),
    );
  }

  /** The section whose tab is marked. */
  get highlightContentKey() {
    const keys = this.contentItems.map(({ key }) => key);
    return keys.includes(this.highlighted) ? this.highlighted : keys[0];
  }

  get dateShow() {
    return periodText(this);
  }

  get isCustom() {
    return this.mode === DateChooseMode.other;
  }

  get getData() {
    return this.isCustom ? this.customData : this.modeData;
  }

  /** For the reports that it leads to. */
  get opener(): ReportOpener {
    const { startDate, endDate, mode: dateMode, selectedShopIds: shopId } = this;
    return { shopId, dateParam: { startDate, endDate, dateMode } };
  }

  get showDataSource() {
    return {
      saleDataSource: comparisonItems('sales', this.getData),
      customerDataSource: comparisonItems('cust', this.getData),
      goodsDataSource: comparisonItems('goods', this.getData),
      profitsDataSource: comparisonItems('profit', this.getData),
    };
  }

  get showsToday() {
    return this.mode === DateChooseMode.day && this.startDate === DateUtl.currentDate();
  }

  highlight(key: string) {
    this.highlighted = key;
  }

  setRefresh(isRefresh: boolean) {
    this.isRefresh = isRefresh;
  }

  async loadShops() {
    const shops = await loadShopItems();
    runInAction(() => {
      this.shopItems = shops;
    });
  }

  setShops(selectedShopIds: string) {
    return this.queryData({ selectedShopIds });
  }

  /**
   * Loads the figures of what is shown, or of another choice. Choice and figures change together, so
   * that none ever stands under the wrong day; the newest choice counts.
   */
  async queryData(change: Partial<DiaryChoice> = {}) {
    const wanted = { ...this.choice, ...this.wanted, ...change };
    this.wanted = wanted;
    const isCustom = wanted.mode === DateChooseMode.other;
    try {
      await this.queries.apply(
        isCustom ? queryCustom(wanted) : this.queryWithMode(wanted),
        (data) => {
          Object.assign(this, wanted);
          if (isCustom) this.customData = data ?? {};
          else this.modeData = data ?? {};
          this.loadError = '';
        },
      );
    } finally {
      if (this.wanted === wanted) this.wanted = undefined;
    }
  }

  /**
   * Brings the figures up to date without a word. What comes within half a second of another query, or
   * while the user waits for his own, is made up for afterwards: it may report one more sale.
   */
  queryQuietly(onlyToday = false) {
    if (onlyToday && !this.showsToday) return;
    if (this.makeUp) return;
    const wait = this.lastQueryWithModeDate + QUIET_MS - Date.now();
    if (wait > 0 || this.wanted) {
      this.makeUp = setTimeout(
        () => {
          this.makeUp = undefined;
          this.queryQuietly(onlyToday);
        },
        Math.max(wait, QUIET_MS / 10),
      );
      return;
    }
    this.queryData().catch((error: KZError) => {
      againLater(this.queryData, error);
      if (this.getData) return;
      runInAction(() => {
        this.loadError = error.message;
      });
    });
  }

  /** A diary that stays open over night goes on with the new day. */
  goOnWithToday() {
    const today = DateUtl.currentDate();
    const yesterday = this.today;
    if (today === yesterday) return;
    this.today = today;
    const wasToday = ({ mode, startDate }: DiaryChoice) =>
      mode === DateChooseMode.day && startDate === yesterday;
    // An answer that is still under way would bring the old day back.
    if (this.wanted && wasToday(this.wanted)) {
      this.queries.drop();
      this.wanted = undefined;
    }
    if (!wasToday(this)) return;
    this.startDate = today;
    this.endDate = today;
    this.modeData = undefined;
  }

  dispose() {
    clearTimeout(this.makeUp);
    this.makeUp = undefined;
    this.queries.drop();
  }

  private get choice(): DiaryChoice {
    const { startDate, endDate, mode, compareMode, selectedShopIds } = this;
    return { startDate, endDate, mode, compareMode, selectedShopIds };
  }

  private queryWithMode({ startDate, mode, compareMode, selectedShopIds }: DiaryChoice) {
    this.lastQueryWithModeDate = Date.now();
    return DiarySvc.trend(startDate, mode, compareMode, selectedShopIds);
  }
}

const queryCustom = (choice: DiaryChoice) => DiarySvc.days(choice, choice.selectedShopIds);
