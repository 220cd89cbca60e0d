import { DrawerActions, type NavigationAction } from '@react-navigation/native';
import { Toast } from '../../components/popup/Toast';
import { AppConfig } from '../../core/AppConfig';
import { tellUnreached } from '../../core/market/tellUnreached';
import { TenantParamKeys } from '../../core/parameters/TenantParamKeys';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { openCampBooking } from '../../message/campBooking';
import { FinH5Svc, JumpPages } from '../../message/FinH5Svc';
import { openWallet, paymentsPage } from '../../message/jumpToWallet';
import { NavigationUtl } from '../../navigation/NavigationUtl';
import { navigationRef } from '../../navigation/navigationRef';
import { device } from '../../platform/device';
import { HomeSvc } from '../HomeSvc';
import { jumpToCustomerService } from './jumpToCustomerService';
import type { MenuTarget } from './menuTargets';

type Navigation = Parameters<typeof NavigationUtl.put>[0] & {
  navigate(name: string, params?: object): void;
  dispatch(action: NavigationAction): void;
  isFocused(): boolean;
};

/** What the entries of the shop's menu do. */
export class SideMenu {
  private isWalletOpening = false;

  constructor(private readonly navigation: Navigation) {}

  open({ screen, params, keepsTrail, right, refusal, event }: MenuTarget) {
    if (right && !stores.commonStore.hasPermission(right)) {
      Toast.show(refusal ? t(refusal) : '');
    } else {
      this.navigate(screen, {
        ...params?.(),
        ...(keepsTrail && NavigationUtl.put(this.navigation)),
      });
    }
    if (event) track(event);
  }

  /** The record of the logged-in user. */
  topViewTap() {
    const { commonStore, staffStore, userStore } = stores;
    if (commonStore.tenantParams[TenantParamKeys.rofa_ticket_ui_v3] === '1') return;
    staffStore.loadingStaffInfo(userStore.user?.userId ?? '', (item) => {
      if (item) this.navigate('StaffDetailScreen', { store: staffStore, item });
    });
  }

  async onItemWalletClick() {
    if (this.isWalletOpening) return;
    this.close();
    if (tellUnreached('bank')) return;
    this.isWalletOpening = true;
    if (PermissionSvc.hasPermission(Features.wallet.main)) {
      openWallet();
      this.isWalletOpening = false;
      return;
    }
    Toast.loading();
    try {
      await this.openCollection();
    } finally {
      this.isWalletOpening = false;
    }
  }

  async onCampBookingClick() {
    try {
      await openCampBooking({
        isFocused: () => this.navigation.isFocused(),
        navigate: (name, params) => this.navigate(name, params),
      });
    } catch (error) {
      Toast.show((error as Error).message);
    }
  }

  onCustomerServiceClick() {
    this.close();
    return jumpToCustomerService(navigationRef);
  }

  /** The help centre. */
  onItemCustomerClick() {
    const { unreadCustomerServiceMessageCount } = stores.commonStore;
    const query = `mn=${unreadCustomerServiceMessageCount}&platform=${device.os}`;
    this.close();
    navigationRef.navigate('WebScreen', {
      url: `${AppConfig.commonWebDocUrl}helpCenter?${query}`,
    });
  }

  /** Who may not see the wallet can still collect, or look up payments where he was chosen for it. */
  private async openCollection() {
    try {
      const page = await paymentsPage();
      if (page) {
        this.navigate(page.screen, page.params);
      } else {
        const params = await HomeSvc.walletParams();
        await FinH5Svc.getInstance().jumpTo(
          JumpPages.COLLECTION_CODE,
          this.navigation,
          params,
          true,
        );
      }
      Toast.dismiss();
    } catch {
      Toast.dismiss(() => Toast.show(t('noCheckWalletPre')));
    }
  }

  private close() {
    this.navigation.dispatch(DrawerActions.closeDrawer());
  }

  private navigate(name: string, params: object) {
    this.close();
    this.navigation.navigate(name, params);
  }
}
