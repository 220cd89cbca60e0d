/*
 * Holds the levels as the server last told them, for the screens and for VipEditStore.
 * loadVipRules fills list and listMap together, and recombineData turns the list into table rows.
 * Reading vipRules can start the first load by itself, while getVipInfo just returns what is
 * there. vipRule and vipDiscount go another way and ask the dictionary on the device. reset drops
 * the levels and lets the next reader of vipRules load them again.
 */
import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { showError } from '../../components/popup/showError';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { stores } from '../../core/stores';
import { discountTag } from '../../core/texts/discountText';
import { t } from '../../core/texts/i18n';
import { DictSvc } from '../../db/DictSvc';
import { type VipLevel, VipRuleApi } from './VipRuleApi';

declare module '../../core/stores' {
  interface Stores {
    vipStore: VipRuleStore;
  }
}

/** The unit's levels of membership. */
export class VipRuleStore {
  readonly rootStore = stores;
  /**
   * Undefined as long as no answer was taken in, which is not the same as an empty list.
   */
  list?: VipLevel[] = undefined;
  listMap = new Map<number, VipLevel>();
  includeCustNum = true;
  flag = 1;
  private readonly loads = new NewestRequest();
  private wasTried = false;

  constructor() {
    // vipRules is kept from becoming a computed value, because reading it can start a load.
    // autoBind lets loadVipRules be passed on as a bare function, as the getter below and
    // VipRulesScreen do.
    makeAutoObservable<VipRuleStore, 'loads' | 'wasTried'>(
      this,
      { rootStore: false, list: observableRef, loads: false, wasTried: false, vipRules: false },
      { autoBind: true },
    );
  }

  /** Where it fails, the levels known so far stay. */
  async loadVipRules() {
    this.wasTried = true;
    const request = VipRuleApi.getVipRules(this.includeCustNum, this.flag);
    await this.loads.apply(request, ({ data }) => {
      this.list = data.rows ?? [];
      this.listMap = new Map(this.list.map((level) => [level.custRank, level]));
    });
  }

  /** Whoever reads them first has them loaded. A server that refuses isn't asked again and again. */
  get vipRules(): VipLevel[] {
    if (!this.list && !this.wasTried) {
      this.wasTried = true;
      // Put off to a microtask, so that no request starts in the middle of the read, which may be
      // a render.
      Promise.resolve().then(this.loadVipRules).catch(showError);
    }
    return this.list ?? [];
  }

  /** The table of levels: name, points, discount, members. */
  get recombineData() {
    return (this.list ?? []).map((level) => {
      const { color, darkColor, custRank, custRankName, scoreValueClause, discount } = level;
      // The order of these four cells has to match the titles and widths in VipRulesScreen, which
      // pairs them by index.
      const item = [
        custRankName,
        [t('score'), t('reach'), scoreValueClause].join(' '),
        t('levelDiscount', { discount: discountTag(discount) }),
        level.custNum ?? 0,
      ];
      return { item, color, darkColor, custRank, custRankName };
    });
  }

  /** The level as the device knows it. */
  async vipRule(rank: number) {
    const levels = await DictSvc.getVipRankItems();
    return levels.find(({ codeValue }) => codeValue === rank);
  }

  async vipDiscount(rank: number): Promise<number> {
    const level = await this.vipRule(rank);
    // Falls back on 1, the full price, where the level, its props or its discount is missing.
    return (level?.props && JSON.parse(level.props)?.discount) || 1;
  }

  getVipInfo() {
    return this.list;
  }

  reset() {
    this.list = undefined;
    this.listMap = new Map();
    this.wasTried = false;
  }

  endSession() {
    runInAction(() => this.reset());
  }
}
