import { AppAlert } from '../../components/popup/AppAlert';
import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { Toast } from '../../components/popup/Toast';
import { t } from '../../core/i18n';
import { stores } from '../../core/stores';
import { interactions } from '../../platform/interactions';

/** Asks for the shop's security code, before money is given back by itself. */
export const SecurityCodePrompt = {
  /** False when the user gives up, and when the shop has no code that could be right. */
  async show(): Promise<boolean> {
    if (!stores.commonStore.securityCode) {
      AppAlert.alert(t('securityCodeNotSet'));
      return false;
    }
    kzlog('安全码->弹出输入框');
    return new Promise((resolve) => {
      PromptInputDialog.show({
        title: t('securityCode'),
        hint: t('inputSecurityCode'),
        secureTextEntry: true,
        noDismissWhenCheckFail: true,
        onConfirm(text) {
          const { securityCode } = stores.commonStore;
          if (!securityCode || text !== securityCode) {
            kzlog('安全码->校验失败');
            interactions.after(() => Toast.show(t('securityCodeWrong')));
            return false;
          }
          kzlog('安全码->校验通过');
          resolve(true);
        },
        onCancel() {
          kzlog('安全码->取消输入');
          resolve(false);
        },
      });
    });
  },
};
