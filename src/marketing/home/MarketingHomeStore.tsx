import { action, computed, makeObservable, observableRef, runInAction } from 'mobx';
import { known } from '../../components/list/ListBaseStore';
import { GradientColors } from '../../components/theme/ThemeKit';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { hasMakerPages } from '../../core/market/hasMakerPages';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { VipCardApi } from '../../customer/card/VipCardApi';
import { operation } from '../../net/operation';
import type { MarketingAppItem } from '../tiles/AppItem';
import { CornerBadge } from '../tiles/CornerBadge';
import { AiModelIcon, AiTryOnIcon, AiVideoIcon } from '../tiles/gradientIcons';
import { JwBadge } from '../tiles/JwBadge';
import { AI_CENTER_CARD_KEYS } from './aiCenterCards';

const FIGURES = {
  omc: {
    todayVisitNum: 'todayVisitorsNum',
    todayOrderNum: 'todayOrderNum',
    waitDeliveryNum: 'waitDeliveryNum',
  },
  coupon: { InProgress: 'ingNum', unUseNum: 'unUseNum' },
  sms: { todaySend: 'todaySend', smsBalance: 'balance' },
  serviceAccount: { puringTicket: 'puringTicketNum', subscribed: 'subscribed' },
  vip: { 免费会员: 'freeVipCustNum', 付费会员: 'svipCustNum' },
} satisfies Record<string, Partial<Record<TextKey, string>>>;

type Group = keyof typeof FIGURES;
type Summary = Partial<Record<Group, Record<string, number>>>;

export interface Figure {
  title: string;
  value: number | string;
}

/** Where a tile leads: a screen, a card of the AI centre, or a web page. */
export interface AppTarget extends MarketingAppItem {
  type: 'screen' | 'custom' | 'web';
  key: string;
}

const loadSummary = operation<Summary>('vx-rofa-market-home');
const loadBossPersona = operation<{ visible?: boolean }>('vx-rofa-market-getShowBossPersonaData');

/** What came of the shop's marketing, and what its page offers besides the shop's own functions. */
export class MarketingHomeStore {
  sumData?: Summary = undefined;
  oldVipShopData: { url?: string; appid?: string } = {};
  showBossPersonaDataVisible = false;
  private readonly loads = new NewestRequest();

  constructor() {
    makeObservable(this, {
      sumData: observableRef,
      oldVipShopData: observableRef,
      showBossPersonaDataVisible: observableRef,
      loadData: action,
      aiCenterItems: computed,
      trafficAcquisitionItems: computed,
    });
  }

  private figures(group: Group): Figure[] {
    return Object.entries(FIGURES[group]).map(([title, field]) => ({
      title: t(title as TextKey),
      value: known(this.sumData, this.sumData?.[group]?.[field]),
    }));
  }

  get vipShopItems() {
    return this.figures('omc');
  }

  get couponsItems() {
    return this.figures('coupon');
  }

  get smsItems() {
    return this.figures('sms');
  }

  get qkServiceItems() {
    return this.figures('serviceAccount');
  }

  get svipSumItems() {
    return this.figures('vip');
  }

  /** The older member mall, a mini program. */
  get oldVipShopParams() {
    const { url = '', appid = '' } = this.oldVipShopData;
    return { path: url, userName: appid, miniProgramType: 0 };
  }

  get aiCenterItems(): AppTarget[] {
    if (stores.commonStore.isSpecialAccount) return [];
    const { aiVideo, aiModel, aiTryOn } = AI_CENTER_CARD_KEYS;
    const tile = { type: 'custom' as const, subIconElement: <JwBadge /> };
    return [
      { ...tile, title: t('aiVideo'), iconElement: <AiVideoIcon />, key: aiVideo },
      { ...tile, title: t('aiWear'), iconElement: <AiModelIcon />, key: aiModel },
      { ...tile, title: t('aiTryOn'), iconElement: <AiTryOnIcon />, key: aiTryOn },
    ];
  }

  get trafficAcquisitionItems(): AppTarget[] {
    if (stores.commonStore.isSpecialAccount) return [];
    const { blue, green, purple } = GradientColors;
    const binding: AppTarget = {
      title: t('Platform binding'),
      type: 'web',
      key: 'DYShopBind',
      iconName: 'yingyong-pingtaishouquan',
      iconBackgroundColor: purple,
    };
    const targets: AppTarget[] = [
      {
        title: t('trafficPaster'),
        type: 'screen',
        key: 'PastersScreen',
        iconName: 'yingyong-pengpengtie',
        iconBackgroundColor: green,
        subIconElement: <CornerBadge text="HOT" />,
      },
      {
        title: t('shareOrder'),
        type: 'web',
        key: 'shareOrder',
        iconName: 'danju-shaidan',
        iconBackgroundColor: blue,
        subIconElement: <CornerBadge text="NEW" />,
      },
      ...(PermissionSvc.hasPermission(Features.appMarket.platformAuth) ? [binding] : []),
    ];
    return targets.filter(({ type }) => type !== 'web' || hasMakerPages());
  }

  loadData() {
    return this.loads.apply(loadSummary(), ({ data }) => {
      this.sumData = data ?? {};
    });
  }

  async getVipShopMiniProgramData() {
    const { data } = await VipCardApi.getIntegralAddress();
    runInAction(() => {
      this.oldVipShopData = data ?? {};
    });
  }

  async getShowBossPersonaData() {
    const { data } = await loadBossPersona();
    runInAction(() => {
      this.showBossPersonaDataVisible = data?.visible ?? false;
    });
  }
}
