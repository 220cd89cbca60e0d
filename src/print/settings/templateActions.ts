import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { loadInBackground } from '../../core/loading/loadAgain';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { dealPrintError } from '../dealPrintError';
import type { ShopTemplate } from '../Print3TemplateManager';
import { PrintApi } from '../PrintApi';
import { PrintManager } from '../PrintManager';

const templates = () => PrintManager.shared().print3TemplateManager;

export const isInUse = ({ hideUsers }: ShopTemplate) =>
  !hideUsers.some((id) => String(id) === String(stores.commonStore.userId));

/** What can be done with a printer of the shop, besides editing it. */
export const templateActions = {
  async remove({ id, name }: ShopTemplate) {
    const message = t('deleteTemplateConfirm', { name });
    if (!(await asyncConfirmAlert({ message, showCancelBtn: true }))) return;
    await withLoading(async () => {
      await PrintApi.deleteTemplate({ jsonParam: { id } });
      await loadInBackground(() => templates().loadTemplate());
    });
  },

  /** Shows the printer to this user, or hides it: others aren't concerned. */
  async setShown({ id }: ShopTemplate, isShown: boolean) {
    const { userId } = stores.commonStore;
    const jsonParam = { id, userId, hide: !isShown };
    await withLoading(async () => {
      await PrintApi.hideTemplate({ jsonParam });
      await loadInBackground(() => templates().loadTemplate());
    });
  },

  /** Tells whether the page is on its way; if it isn't, the user was told why. */
  async printTestPage(template: ShopTemplate) {
    const { printerMac: mac } = template;
    try {
      await withLoading(() =>
        PrintManager.shared().print({ printType: 'bill', isPrintTest: true, template, mac }),
      );
      Toast.success(t('testPageSent'));
      return true;
    } catch (error) {
      await dealPrintError(error as Error);
      return false;
    }
  },
};
