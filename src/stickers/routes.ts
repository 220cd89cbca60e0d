/*
 * Lists the pages about stickers and how each is loaded, in two groups that are merged into one
 * table. No page's code is fetched before its load function is called. Pages from the package
 * folder go through packaged, which wraps them in the host they need; the application's own pages
 * are used as they are. The names are what navigation calls ask for, so renaming one here breaks
 * its callers.
 */
import { defineRoutes } from '../navigation/defineRoutes';
import type { Screen } from '../navigation/ScreenProps';

/** The application's own pages. */
const pasterRoutes = defineRoutes({
  PastersScreen: { role: 'business_list', load: () => import('./pasters/PastersScreen') },
  PasterDetailScreen: {
    role: 'business_detail',
    load: () => import('./pasters/PasterDetailScreen'),
  },
  PastersSortScreen: { role: 'plain_editor', load: () => import('./pasters/PastersSortScreen') },
  PasterBindScreen: {
    role: 'native_fullscreen',
    load: () => import('./pasters/PasterBindScreen'),
  },
  PasterBindSuccessScreen: {
    role: 'native_fullscreen',
    load: packaged(async () => {
      // A page of the package under a name of the application's: the object is keyed by the
      // route's name, as the export is called otherwise. It still passes through packaged and so
      // gets its host.
      const { TouchStickerBindSuccess } = await import('./package/TouchStickerBindSuccess');
      return { PasterBindSuccessScreen: TouchStickerBindSuccess };
    }),
  },
  PasterFuncEditScreen: {
    role: 'plain_editor',
    load: () => import('./pasters/PasterFuncEditScreen'),
  },
  PasterStatisticsScreen: {
    role: 'business_detail',
    load: () => import('./pasters/PasterStatisticsScreen'),
  },
  PasterCouponsScreen: { load: () => import('./pasters/PasterCouponsScreen') },
  PasterCouponChooseScreen: { load: () => import('./pasters/PasterCouponChooseScreen') },
});

/** Those of the sticker package, each within its host. */
const packageRoutes = defineRoutes({
  TouchTickerStack: {
    role: 'business_list',
    load: packaged(async () => {
      // The route's name and the export's differ here too, hence the new key. Outside links
      // navigate to TouchTickerStack by this name.
      const { TouchStickerRecord } = await import('./package/TouchStickerRecord');
      return { TouchTickerStack: TouchStickerRecord };
    }),
  },
  TouchStickerBind: {
    role: 'native_fullscreen',
    load: packaged(() => import('./package/TouchStickerBind')),
  },
  TouchStickerShopSelection: {
    isModal: true,
    load: packaged(() => import('./package/TouchStickerShopSelection')),
  },
  TouchStickerSelection: {
    isModal: true,
    load: packaged(() => import('./package/TouchStickerSelection')),
  },
  TouchStickerBindSuccess: {
    role: 'native_fullscreen',
    load: packaged(() => import('./package/TouchStickerBindSuccess')),
  },
  TouchStickerDetails: {
    role: 'business_detail',
    load: packaged(() => import('./package/TouchStickerDetails')),
  },
  TouchStickerSort: {
    role: 'plain_editor',
    load: packaged(() => import('./package/TouchStickerSort')),
  },
  TouchStickerEdit: {
    role: 'plain_editor',
    load: packaged(() => import('./package/TouchStickerEdit')),
  },
  TouchStickerAddWechatTips: {
    isModal: true,
    load: packaged(() => import('./package/TouchStickerAddWechatTips')),
  },
  TouchStickerShare: {
    role: 'business_detail',
    load: packaged(() => import('./package/TouchStickerShare')),
  },
  TouchStickerStat: {
    role: 'business_detail',
    load: packaged(() => import('./package/TouchStickerStat')),
  },
});

/**
 * The type demands that every export of the module is a page, because each of them gets wrapped. A
 * function declaration is hoisted, which is why the tables above can already call it.
 */
function packaged<Module extends { [name in keyof Module]: Screen }>(load: () => Promise<Module>) {
  return async () => {
    // Host and page are fetched side by side, and if either fails the whole load fails. The host's
    // module is evaluated once and then shared by all the pages.
    const [{ inHost }, module] = await Promise.all([import('./SdkTouchTickerHost'), load()]);
    const pages = Object.entries<Screen>(module).map(([name, page]) => [name, inHost(page)]);
    // The keys are the same as in the module, so each page is still found under its name;
    // Object.fromEntries loses them from the type, and the cast brings them back.
    return Object.fromEntries(pages) as Module;
  };
}

/**
 * The names of the two groups don't overlap. If they did, the package's page would silently
 * replace the application's.
 */
export default { ...pasterRoutes, ...packageRoutes };
