export interface WidgetLink {
  url: string;
  title: string;
  /** A sign of the application's own font of icons. */
  glyph: string;
  /** The same among the symbols that iPhones come with, since their widgets have no other font. */
  symbol: 'bag' | 'truck.box' | 'barcode.viewfinder';
}

interface WidgetColors {
  background: string;
  button: string;
  icon: string;
  text: string;
}

export interface LinksWidget {
  links: WidgetLink[];
  light: WidgetColors;
  dark: WidgetColors;
}

/** The widgets that somebody has put onto the home screen of his phone. A browser has none. */
export const homeWidgets = {
  /** Says what one shows that is put there before the application was ever opened. */
  beginWith(_makeWidget: () => Promise<LinksWidget>): void {},

  async show(_widget: LinksWidget): Promise<void> {},
};
