import { Linking } from 'react-native';
import { appLinks } from '../platform/appLinks';

type Observer = (sticker: { code: string }) => unknown;

const TAG_LINK = /\/vxtag\/#\/(\w+)\?(?:.*&)?code=([^&#]+)/;

/** What a tag's address asks for, and of which tag. */
export function tagIn(url: string) {
  const [, action, code] = url.match(TAG_LINK) ?? [];
  try {
    return action ? { action, code: decodeURIComponent(code) } : undefined;
  } catch {
    return undefined;
  }
}

/** Touch stickers whose link has opened the application from outside. */
export class StickerLinks {
  private static instance?: StickerLinks;

  static getInstance() {
    StickerLinks.instance ??= new StickerLinks();
    return StickerLinks.instance;
  }

  private readonly observers = new Set<Observer>();
  /** A link can start the application, long before anybody is there to hear of it. */
  private waitingCode?: string;

  private constructor() {
    Linking.getInitialURL().then((url) => this.open(url ?? ''));
    Linking.addEventListener('url', ({ url }) => this.open(url));
  }

  /** Gives the function that ends it. */
  observe(observer: Observer) {
    this.observers.add(observer);
    if (this.waitingCode !== undefined) {
      const code = this.waitingCode;
      this.waitingCode = undefined;
      appLinks.forgetInitial();
      observer({ code });
    }
    return () => {
      this.observers.delete(observer);
    };
  }

  private open(url: string) {
    const tag = tagIn(url);
    if (tag?.action !== 'link') return;
    if (!this.observers.size) {
      this.waitingCode = tag.code;
      return;
    }
    appLinks.forgetInitial();
    for (const observer of this.observers) observer({ code: tag.code });
  }
}
