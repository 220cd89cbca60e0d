/*
 * Puts together the address of a web page and opens it in WebScreen through the navigation it is
 * given. The base address comes from the server once and is kept in the single instance.
 */
import { AppConfig } from '../core/AppConfig';
import { t } from '../core/texts/i18n';
import { operation } from '../net/operation';
import type { PageMessage } from './web/pageRequests';

export const JumPages = {
  DIARY_REPORT: 'diaryReport',
  OPEN_VIP_GUIDE: 'openVipGuide',
  OPEN_S_K_GUIDE: 'actGuide/2',
  OPEN_L_D_GUIDE: 'actGuide/1',
  BOSS_PERSONA: 'showBossPersona',
  SHARE_ORDER: 'orderShowcase',
} as const;

type JumPage = (typeof JumPages)[keyof typeof JumPages];

/** These lie in the app market. */
const MARKET_PAGES: string[] = [JumPages.BOSS_PERSONA, JumPages.SHARE_ORDER];

/**
 * These are functions, so that t runs when a page is opened and not while the module loads.
 */
const FEEDBACK: { [Page in JumPage]?: () => object } = {
  [JumPages.SHARE_ORDER]: () => ({
    showFeedback: true,
    feedbackModule: JumPages.SHARE_ORDER,
    feedbackPlaceholder: t('showcaseIdeasHint'),
  }),
};

const loadAddress = operation<{ val?: string } | undefined>('vx-osm-rofa-getH5Url');

interface Navigation {
  navigate(name: string, params?: object): void;
}

/** Opens the business server's web pages inside the application. */
export class QkH5Svc {
  private static readonly instance = new QkH5Svc();

  static getInstance() {
    return QkH5Svc.instance;
  }

  private baseUrl = '';

  async jumpTo(
    page: JumPage,
    navigation?: Navigation,
    extParams?: object,
    messageHandler?: (message: PageMessage) => void,
  ) {
    // Only a non-empty address counts as loaded: after an empty answer the next call asks again.
    if (!this.baseUrl) {
      const { data } = await loadAddress();
      this.baseUrl = data?.val ?? '';
    }
    const base = MARKET_PAGES.includes(page) ? AppConfig.amktweb : this.baseUrl;
    const query = extParams ? `?extParams=${encodeURIComponent(JSON.stringify(extParams))}` : '';
    // The parameters travel as encoded JSON behind the hash: { id: 1 } becomes
    // ?extParams=%7B%22id%22%3A1%7D.
    const url = `${base}/qkh5/#/${page}${query}`;
    navigation?.navigate('WebScreen', { url, messageHandler, ...FEEDBACK[page]?.() });
  }
}
