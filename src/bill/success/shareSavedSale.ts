import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { t } from '../../core/i18n';
import { stores } from '../../core/stores';
import { track } from '../../core/track';
import { ShareSvc } from '../../platform/ShareSvc';
import { BillApiSvc } from '../editor/BillApiSvc';
import { miniProgramCard } from './miniProgramCard';
import type { SuccessPage } from './SuccessPage';
import { trackSavedSale } from './trackSavedSale';

const note = (step: string) => track('UA_SALE_DETAIL_SHARE', { step });

function tellResult(isShared: boolean, error?: Error | string) {
  const reason = typeof error === 'string' ? error : error?.message;
  if (isShared) Toast.show(t('shareSuccess'));
  else Toast.show(reason || t('shareFail'));
  note(isShared ? '分享小程序卡片成功' : '分享小程序卡片失败');
}

/** Sends the sale to a chat, as a card that opens the customer's electronic ticket. */
export async function shareSavedSale(page: SuccessPage) {
  trackSavedSale(page, 'open', 'share', 'mini_program');
  try {
    const card = await withLoading(async () => {
      const { data } = await BillApiSvc.fetchBill({
        wrapper: true,
        jsonParam: { isPend: 0, id: page.store.data.val },
      });
      return miniProgramCard(data.main, await stores.commonStore.loadETMiniProgramGhID());
    });
    trackSavedSale(page, 'apply', 'share', 'mini_program');
    ShareSvc.shareMiniProgram(card, tellResult);
    note('分享小程序卡片');
  } catch (error) {
    showError(error);
  }
}
