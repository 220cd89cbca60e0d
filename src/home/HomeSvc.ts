import { stores } from '../core/stores';
import { operation } from '../net/operation';
import type { HomeFigures } from './HomeFiguresStore';

const figures = operation<HomeFigures>('vx-rofa-index-diary');
const walletParams = operation<{ mockToken: string }>('vx-mdm-merchant-getWalletParams');
const logInToPlatforms = operation<{ sessionId: string }>('vx-qtr-groupon-trustLogin');

/** What the home screen and its menu ask the server. */
export const HomeSvc = {
  async figures(startDate: string, endDate: string) {
    const { shopId } = stores.commonStore;
    const { data } = await figures({ jsonParam: { startDate, endDate, shopId } });
    return data;
  },

  /** With what the pages of the wallet are opened. */
  async walletParams() {
    const { data } = await walletParams();
    return { token: data.mockToken, ...data };
  },

  /** A session for the platforms that sell vouchers. */
  async logInToPlatforms() {
    const { data } = await logInToPlatforms();
    return data.sessionId;
  },
};
