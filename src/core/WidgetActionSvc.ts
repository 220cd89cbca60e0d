import { appLinks } from '../platform/appLinks';

/** What a link from outside asks for, such as "action/sale_bill". */
export interface WidgetAction {
  type: string;
  target: string;
  query: Record<string, string>;
  params?: string;
}

/** Says whether it knows the action. */
type Handler = (action: WidgetAction) => boolean;

/** The first two parts of a link are its scheme and host. Nothing for one that can't be read. */
export function parseLink(url: string): WidgetAction | undefined {
  const [path, query = ''] = url.split('?');
  const [, , type, target = '', params] = path.split('/').filter(Boolean);
  if (!type) return;
  try {
    const pairs = query.split('&').flatMap((pair) => {
      const [name] = pair.split('=');
      return name ? [[name, decodeURIComponent(pair.slice(name.length + 1))]] : [];
    });
    const isFromBrowser = url.includes('browser') && params;
    return { type, target, query: Object.fromEntries(pairs), ...(isFromBrowser && { params }) };
  } catch {
    return;
  }
}

let current: Handler | undefined;

/** Hears the links that open the application, and keeps the last one until somebody is at work who can follow it. */
export const WidgetActionSvc = {
  /** What nobody has dealt with yet. */
  cacheAction: undefined as WidgetAction | undefined,

  start() {
    appLinks.initial().then((url) => url && open(url));
    return appLinks.subscribe(open);
  },

  get handler() {
    return current;
  },

  set handler(next: Handler | undefined) {
    current = next;
    if (WidgetActionSvc.cacheAction) deal(WidgetActionSvc.cacheAction);
  },
};

function deal(action: WidgetAction) {
  WidgetActionSvc.cacheAction = current?.(action) ? undefined : action;
}

function open(url: string) {
  const action = parseLink(url);
  if (action) deal(action);
}
