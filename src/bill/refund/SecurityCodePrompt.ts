import { AppAlert } from '../../components/popup/AppAlert';
import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { operation } from '../../net/operation';
import { interactions } from '../../platform/interactions';
import { HIDDEN_CODE } from './hiddenCode';

const checkCode = operation('vx-config-checkSecurityCode');

/** Asks for the shop's security code, before money is given back by itself. */
export const SecurityCodePrompt = {
  /**
   * Gives what was typed, which goes along with the money: nothing when the user gives up, and when the
   * shop has no code that could be right.
   */
  async show(): Promise<string | undefined> {
    if (!stores.commonStore.securityCode) {
      AppAlert.alert(t('securityCodeNotSet'));
      return;
    }
    kzlog('安全码->弹出输入框');
    return new Promise((resolve) => {
      PromptInputDialog.show({
        title: t('securityCode'),
        hint: t('inputSecurityCode'),
        secureTextEntry: true,
        noDismissWhenCheckFail: true,
        async onConfirm(text) {
          const { securityCode } = stores.commonStore;
          // The prompt stays open when the server refuses it, and says why.
          if (securityCode === HIDDEN_CODE) {
            await withLoading(() => checkCode({ jsonParam: { securityCode: text } }));
          } else if (!securityCode || text !== securityCode) {
            kzlog('安全码->校验失败');
            interactions.after(() => Toast.show(t('securityCodeWrong')));
            return false;
          }
          kzlog('安全码->校验通过');
          resolve(text);
        },
        onCancel() {
          kzlog('安全码->取消输入');
          resolve(undefined);
        },
      });
    });
  },
};
