import { Linking } from 'react-native';

type Observer = (tag: { code: string }) => unknown;

/** What a tag link asks for. */
export const ValidActionHash = { link: 'link' } as const;

type Action = (typeof ValidActionHash)[keyof typeof ValidActionHash];

const TAG_LINK = /\/vxtag\/#\/(\w+)\?(?:.*&)?code=([^&#]+)/;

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
      observer({ code });
    }
    return registration;
  }

  removeVxtagObserver(_action: Action, registration: { action: string; observer: Observer }) {
    this.observers = this.observers.filter((other) => other !== registration);
  }

  private open(url: string) {
    const [, action, code] = url.match(TAG_LINK) ?? [];
    if (!action) return;
    const tag = { code: decodeURIComponent(code) };
    const heard = this.observers.filter((registration) => registration.action === action);
    if (!heard.length) this.waiting = { action, ...tag };
    for (const { observer } of heard) observer(tag);
  }
}
