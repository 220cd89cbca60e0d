import { Linking } from 'react-native';
import { appLinks } from '../platform/appLinks';

type Observer = (tag: { code: string }) => unknown;

/** What a tag link asks for. */
export const ValidActionHash = { link: 'link' } as const;

type Action = (typeof ValidActionHash)[keyof typeof ValidActionHash];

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

/** Links that open the application from outside, such as the one on a touch sticker. */
export class CommonLinkingSvc {
  private static instance?: CommonLinkingSvc;

  static getInstance() {
    CommonLinkingSvc.instance ??= new CommonLinkingSvc();
    return CommonLinkingSvc.instance;
  }

  private observers: { action: string; observer: Observer }[] = [];
  /** A link can start the application, long before anybody is there to hear of it. */
  private waiting?: { action: string; code: string };

  private constructor() {
    Linking.getInitialURL().then((url) => this.open(url ?? ''));
    Linking.addEventListener('url', ({ url }) => this.open(url));
  }

  addVxtagObserver(action: Action, observer: Observer) {
    const registration = { action, observer };
    this.observers.push(registration);
    if (this.waiting?.action === action) {
      const { code } = this.waiting;
      this.waiting = undefined;
      appLinks.forgetInitial();
      observer({ code });
    }
    return registration;
  }

  removeVxtagObserver(_action: Action, registration: { action: string; observer: Observer }) {
    this.observers = this.observers.filter((other) => other !== registration);
  }

  private open(url: string) {
    const tag = tagIn(url);
    if (!tag) return;
    const heard = this.observers.filter(({ action }) => action === tag.action);
    if (heard.length) appLinks.forgetInitial();
    else this.waiting = tag;
    for (const { observer } of heard) observer({ code: tag.code });
  }
}
