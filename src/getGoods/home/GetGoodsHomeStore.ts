import { makeAutoObservable, observableRef } from 'mobx';
import type { ListBaseStore } from '../../components/list/ListBaseStore';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { track } from '../../core/usage/track';
import { incomeExpenseApi } from '../../finance/inExp/incomeExpenseApi';
import { OwedGoodsSvc } from '../owed/OwedGoodsSvc';
import { PlatformListStore } from '../PlatformListStore';
import type { SupplierPlatformStore } from '../SupplierPlatformStore';
import type { PlatformList, SupplierShop } from '../supplierPlatform';
import type { DayRecord } from './buyingChart';
import { DiaryStore } from './DiaryStore';
import { PhotographedTicketsStore } from './PhotographedTicketsStore';

export const HomeTab = { ticket: 0, diary: 1, upstream: 2 } as const;

const EVENTS = {
  [HomeTab.diary]: ['UA_NEW_FREE_GET_GOODS_DIARY', '拿货首页点日记'],
  [HomeTab.upstream]: ['UA_NEW_FREE_GET_GOODS_UPSTREAM', '拿货首页点上游'],
} as const;

/** What the tiles say; what couldn't be read, or isn't for the user, isn't there. */
interface TileFigures {
  pictures?: { styleCount: number; picCount: number };
  owed?: { billCount?: number; restNum?: number };
  money?: { inMoney?: number; outMoney?: number };
}

function inExpOf(day: string) {
  const jsonParam = { proDateGte: day, proDateLte: day };
  return incomeExpenseApi.fetchInExpBill({ jsonParam, pageSize: 1, pageNo: 1, wrapper: true });
}

/** A row of a list, or what stands between them. */
export type HomeEntry =
  | { type: 'head' }
  | { type: 'empty' }
  | { type: 'day'; day: string; count: number }
  | { type: 'row'; id: string; row: object; isFirst: boolean; isLast: boolean };

const HEAD: HomeEntry = { type: 'head' };
const EMPTY: HomeEntry = { type: 'empty' };

const ofDays = (sections: { key: string; data: { id: number }[] }[]): HomeEntry[] =>
  sections.flatMap(({ key, data }) => [
    { type: 'day' as const, day: key, count: data.length },
    ...data.map((row, index) => ({
      type: 'row' as const,
      id: `${key} ${row.id}`,
      row,
      isFirst: index === 0,
      isLast: index === data.length - 1,
    })),
  ]);

/** The home of getting goods: what the shop bought lately, by ticket, by bill and by supplier. */
export class GetGoodsHomeStore {
  tab: number = HomeTab.ticket;
  /** Undefined as long as nothing is known. */
  diaryData?: DayRecord[] = undefined;
  tiles: TileFigures = {};
  /** Of which day the tiles tell what came in and went out. */
  day = DateUtl.currentDate();
  /** Why the days couldn't be read: that is no "nothing". */
  failure: unknown = undefined;

  readonly tickets = new PhotographedTicketsStore();
  readonly diary = new DiaryStore();
  readonly suppliers: PlatformListStore<SupplierShop>;
  private readonly dayReads = new NewestRequest();
  private readonly tileReads = new NewestRequest();

  constructor(private readonly platform: SupplierPlatformStore) {
    this.suppliers = new PlatformListStore(platform, 'vx-mp-shopList');
    makeAutoObservable<GetGoodsHomeStore, 'platform' | 'dayReads' | 'tileReads'>(this, {
      diaryData: observableRef,
      tiles: observableRef,
      tickets: false,
      diary: false,
      suppliers: false,
      platform: false,
      dayReads: false,
      tileReads: false,
    });
  }

  get list(): ListBaseStore {
    return [this.tickets, this.diary, this.suppliers][this.tab];
  }

  /** The head stays at the top while the others pass beneath it. */
  get entries(): HomeEntry[] {
    const { tickets, diary, suppliers, tab } = this;
    const shops = suppliers.dataSource.map((row, index) => ({
      type: 'row' as const,
      id: String(row.mpErpId),
      row,
      isFirst: index === 0,
      isLast: index === suppliers.dataSource.length - 1,
    }));
    const rows = [() => ofDays(tickets.sections), () => ofDays(diary.days), () => shops][tab]();
    return [HEAD, ...(rows.length ? rows : [EMPTY])];
  }

  /** A tab begins without the search that it was left with. */
  show(tab: number) {
    this.tab = tab;
    this.tickets.setSearchToken('');
    this.diary.setSearchToken('');
    const event = EVENTS[tab as keyof typeof EVENTS];
    if (event) track(event[0], { path1: event[1] });
  }

  /** What fails leaves the former figures. */
  async loadDays() {
    this.failure = undefined;
    const days = this.platform.ask<{ rows?: DayRecord[] }>('vx-mp-buyDayStat');
    try {
      await this.dayReads.apply(days, ({ data }) => {
        this.diaryData = data?.rows ?? [];
      });
    } catch (error) {
      this.setFailure(error);
      throw error;
    }
  }

  private setFailure(error: unknown) {
    this.failure = error;
  }

  /** Whoever loses the right to it doesn't go on seeing what was read before. */
  get money() {
    return PermissionSvc.hasPermission(Features.inExp.inExp) ? this.tiles.money : undefined;
  }

  loadTiles() {
    const today = DateUtl.currentDate();
    if (this.day !== today) this.tiles = { ...this.tiles, money: undefined };
    this.day = today;
    const sumOf = async (request: Promise<{ data?: { sum?: object } | null }>) =>
      (await request.catch(() => undefined))?.data?.sum;
    const read = Promise.all([
      sumOf(this.platform.ask<PlatformList<never>>('vx-mp-styleList', { pageRows: 1 })),
      sumOf(OwedGoodsSvc.owed({ pageRows: 1 })),
      PermissionSvc.hasPermission(Features.inExp.inExp) ? sumOf(inExpOf(today)) : undefined,
    ]);
    this.tileReads.apply(read, ([pictures, owed, money]) => {
      this.tiles = {
        pictures: (pictures as TileFigures['pictures']) ?? this.tiles.pictures,
        owed: owed ?? this.tiles.owed,
        money: money ?? this.tiles.money,
      };
    });
  }
}
