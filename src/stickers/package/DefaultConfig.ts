/*
 * Gathers what the sticker pages can be given from outside: the handler of their requests, styles
 * to lie over their own, and their texts. `TEXTS` ties the names used by the pages to keys of the
 * application's texts, and `constant` turns these keys into words whenever it is read.
 */
import { type TextKey, t } from '../../core/texts/i18n';
import { Handler } from './Handler';
import type { StickerTheme } from './stickerTheme';

/**
 * The values are keys, not words, and two names may share one, as `record.qrCode` and
 * `share.title` do. `satisfies` checks each key but keeps the exact names, from which
 * `StickerTexts` is made; with a plain `Record` annotation a misspelled name would pass the type
 * check.
 */
const TEXTS = {
  common: {
    selectionHint: 'pleaseSelect',
    cancelBtnTitle: 'cancel',
    confirmBtnTitle: 'confirm',
    closeBtnTitle: 'close',
    tips: 'hint',
    placeholder: 'pleaseInput',
    wechatPersonalCodeSavePath: 'stickerPersonalCode',
    wechatPersonalCodeSaveTips: 'stickerPersonalCodeTips',
    wechatLiveCodeSavePath: 'stickerLiveCode',
    wechatLiveCodeSaveTips: 'stickerLiveCodeTips',
  },
  record: {
    title: 'PastersScreen',
    bind: 'stickerScanToBind',
    buy: 'stickerCollect',
    qrCode: 'stickerQrCode',
    figures: 'stickerFigures',
    edit: 'edit',
  },
  bind: {
    title: 'stickerBindTitle',
    desc: 'stickerBindDesc',
    shop: 'stickerShop',
    chooseShop: 'stickerChooseShop',
    searchShop: 'stickerSearchShop',
    copy: 'stickerCopy',
    chooseSticker: 'stickerChooseSticker',
    searchSticker: 'stickerSearch',
    bindFailed: 'stickerBindFailed',
    shopsFailed: 'stickerShopsFailed',
    back: 'back',
    retry: 'retry',
    bindSuccessTitle: 'stickerBound',
    goSetting: 'stickerGoSetting',
  },
  details: {
    slogan: 'stickerSlogan',
    sloganDesc: 'stickerSloganDesc',
    notSetUp: 'stickerNotSetUp',
  },
  sort: {
    title: 'stickerSortTitle',
    functionAddOrSortTips: 'stickerAddOrSort',
    hasAddTitle: 'stickerAdded',
    canAddTitle: 'stickerAddable',
    save: 'save',
  },
  edit: {
    title: 'stickerTitle',
    subTitle: 'stickerSubTitle',
    shopInfo: 'stickerShopInfo',
    shopName: 'stickerShopName',
    shopAddr: 'stickerShopAddr',
    shopCategory: 'stickerShopCategory',
    contentConfig: 'stickerContent',
    contentWordCount: 'stickerWordCount',
    contentTheme: 'stickerTheme',
    themePlaceholder: 'stickerThemeHint',
    contentKeywords: 'stickerKeywords',
    contentPictures: 'stickerPictures',
    wechatCode: 'stickerWechatCode',
    wechatText: 'stickerWechatText',
    wifiName: 'stickerWifiName',
    wifiPassword: 'stickerWifiPassword',
    videoNumberInfo: 'stickerChannel',
    videoNumberId: 'stickerChannelId',
    videoId: 'stickerVideoId',
    saveCodeHow: 'stickerSaveCodeHow',
    nothingToSetUp: 'stickerMemberCardInfo',
  },
  stat: {
    title: 'stickerFiguresTitle',
    tip: 'stickerFiguresTip',
    openings: 'stickerOpenings',
    thanYesterday: 'stickerThanYesterday',
  },
  share: {
    title: 'stickerQrCode',
    cardTitle: 'stickerCardTitle',
  },
} satisfies Record<string, Record<string, TextKey>>;

/**
 * Has the groups and names of `TEXTS` with strings as values, so an entry added there is known
 * here as well.
 */
type StickerTexts = {
  [Group in keyof typeof TEXTS]: { [Name in keyof (typeof TEXTS)[Group]]: string };
};

/**
 * Translates one group and keeps its names: { save: 'save' } becomes { save: t('save') }.
 */
const spoken = (names: Record<string, TextKey>) =>
  Object.fromEntries(Object.entries(names).map(([name, key]) => [name, t(key)]));

/** What the sticker pages say, how they look, and through whom they reach the server. */
export class DefaultConfig {
  /**
   * The plain `Handler` answers its requests with empty data; one with a `post` of its own takes
   * its place to reach a server.
   */
  handler = new Handler();
  /** Lies over the package's own styles: each group has entries, and each of these its values. */
  style?: object | ((theme: StickerTheme) => object);

  /** In the user's language, whichever it is by now. */
  get constant() {
    // Nothing is kept between reads, so a new language shows at the next read, while an object
    // read earlier keeps its old words.
    const groups = Object.entries(TEXTS).map(([group, names]) => [group, spoken(names)]);
    // `Object.fromEntries` forgets the exact names; the cast holds because groups and names come
    // straight from `TEXTS`.
    return Object.fromEntries(groups) as StickerTexts;
  }
}
