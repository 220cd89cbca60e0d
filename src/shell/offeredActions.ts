/*
 * Turns one table of quick actions into the entries for the icon's menu and the data for the home
 * screen. Both follow the table's keys and order, so a new entry appears in both. Titles are
 * looked up at each call and so follow the language of that moment.
 */
import { glyphMap, type IconName } from '../components/icons/IconFontSet';
import { darkTheme, lightTheme, type Theme } from '../components/theme/themes';
import { type TextKey, t } from '../core/texts/i18n';
import type { LinksWidget, WidgetLink } from '../platform/homeWidgets';

interface OfferedAction {
  title: TextKey;
  icon: IconName;
  symbol: WidgetLink['symbol'];
}

/**
 * satisfies checks the entries but keeps the keys as literals, from which OfferedActionType is
 * made.
 */
const OFFERED = {
  sale_bill: { title: 'quickSale', icon: 'shouye-maihuo', symbol: 'bag' },
  purchase_bill: { title: 'quickPurchase', icon: 'shouye-jinhuo', symbol: 'truck.box' },
  scan_storage: {
    title: 'quickScanStorage',
    icon: 'kuaijiegongneng-saomaruku',
    symbol: 'barcode.viewfinder',
  },
} satisfies Record<string, OfferedAction>;

export type OfferedActionType = keyof typeof OFFERED;

/** What a long press on the application's icon offers. */
export const offeredActions = () =>
  Object.entries(OFFERED).map(([type, { title }]) => ({ type, title: t(title) }));

/**
 * Called once for each theme, since the widget is given both sets of colours together.
 */
const colorsOf = ({ colors }: Theme) => ({
  background: colors.qk_secondaryBackgroundColor,
  button: colors.qk_primaryFillColor,
  icon: colors.qk_primaryColor,
  text: colors.qk_primaryInfoColor,
});

/** The same for the phone's home screen. */
export const linksWidget = (): LinksWidget => ({
  links: Object.entries(OFFERED).map(([type, { title, icon, symbol }]) => ({
    url: `quillo://open/action/${type}`,
    title: t(title),
    glyph: String.fromCodePoint(glyphMap[icon]),
    symbol,
  })),
  light: colorsOf(lightTheme),
  dark: colorsOf(darkTheme),
});
