/*
 * Completes the address of the page for credits under a loading indicator and then opens it in
 * WebScreen. Failures on the way go to showError. The function returns at once, so a caller can't
 * wait for the page.
 */
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { AppConfig } from '../../core/AppConfig';
import { ownedNavigation } from '../../duo/ownedNavigation';
import { withMarketFields } from '../../marketing/openMarketPage';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { RECHARGE_PATH } from './AiTryOnConstants';

/** Where the shop buys credits. */
export function openRecharge(navigation: ScreenProps['navigation']) {
  const { navigate } = ownedNavigation(navigation);
  withLoading(() => withMarketFields(`${AppConfig.commonWebDocUrl}${RECHARGE_PATH}`))
    .then((url) => navigate('WebScreen', { url }))
    .catch(showError);
}
