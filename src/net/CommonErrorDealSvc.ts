/*
 * Turns a refusal that names a way on into an alert whose last button leads there. dealError asks
 * namesWay first and returns false for other errors, so that its caller can show them itself. For
 * the rest it picks one of three ways: the upgrade, a screen of the application or a web page.
 * Navigation happens in the button's handler, not before the user has pressed it.
 */
import { AppAlert } from '../components/popup/AppAlert';
import { AppConfig } from '../core/AppConfig';
import { t } from '../core/texts/i18n';
import { navigationRef } from '../navigation/navigationRef';
import { openStorePage } from '../platform/openStorePage';
import type { KZError } from './KZError';

const openWeb = (url: string) => navigationRef.navigate('WebScreen', { url });

/** Some refusals tell the user where to go on. */
export class CommonErrorDealSvc {
  private static instance?: CommonErrorDealSvc;

  static getInstance() {
    CommonErrorDealSvc.instance ??= new CommonErrorDealSvc();
    return CommonErrorDealSvc.instance;
  }

  /**
   * Reads nothing but extErrorInfo, so a part of an error is enough; a refusal without data or
   * type gives false.
   */
  namesWay({ extErrorInfo }: Partial<KZError>): boolean {
    return ['upgrade', 'localNavigate'].includes(extErrorInfo?.data?.type ?? '');
  }

  /** Gives whether the server said what to do. */
  dealError(error: KZError): boolean {
    if (!this.namesWay(error)) return false;
    const { message, extErrorInfo } = error;
    const { type, localScreen, webUrl = '', enableCancel } = extErrorInfo?.data ?? {};
    // The order decides: an upgrade ignores any target, and a local screen wins over a page when
    // both are given.
    if (type === 'upgrade') this.upgrade(message);
    else if (localScreen) this.naviToLocalScreen(message, localScreen);
    else this.naviToWeb(message, webUrl, enableCancel);
    return true;
  }

  upgrade(message: string) {
    AppAlert.alert(t('reminder'), message, [
      { text: t('upgrade'), onPress: () => this.openUpgrade() },
    ]);
  }

  /** Where a newer version of the application is to be had. */
  openUpgrade() {
    // A truthy result means that the store page has been taken care of; otherwise the help page
    // opens.
    if (openStorePage(AppConfig.appStoreUrl)) return;
    openWeb(`${AppConfig.commonWebDocUrl}helpCenter/autoService/upgrade`);
  }

  /**
   * The default stands in for undefined alone: a missing enableCancel gives two buttons, while
   * null or false leaves just the one that opens the page.
   */
  naviToWeb(message: string, url: string, enableCancel: boolean | null = true) {
    const lookOver = { text: t('lookOver'), onPress: () => openWeb(url) };
    const buttons = enableCancel ? [{ text: t('cancel') }, lookOver] : [lookOver];
    AppAlert.alert(t('reminder'), message, buttons);
  }

  naviToLocalScreen(message: string, screen: string) {
    AppAlert.alert(t('reminder'), message, [
      { text: t('cancel') },
      { text: t('lookOver'), onPress: () => navigationRef.navigate(screen) },
    ]);
  }
}
