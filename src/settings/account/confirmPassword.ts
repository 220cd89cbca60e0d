import { Toast } from '../../components/popup/Toast';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { Validators } from '../../core/texts/Validators';
import { PasswordConfirmDialog } from '../../home/guides/PasswordConfirmDialog';
import { PasswordSvc } from '../../login/PasswordSvc';

/**
 * Asks the user for his password, and does something with it once the server has accepted it. The
 * dialog stays open until both have succeeded.
 */
export function confirmPassword(onConfirmed: (password: string) => Promise<unknown>) {
  PasswordConfirmDialog.show({
    title: t('confirm_pwd'),
    message: t('please_input'),
    account: stores.userStore.user?.loginName ?? '',
    messageEnd: t('account_pwd'),
    options: [{ hint: t('input_pwd') }],
    closeWhenConfirm: false,
    async onConfirm([password], close, input) {
      if (!Validators.isAccountPwd(password)) {
        Toast.dismiss(() => Toast.show(t(password ? 'passwordLimit' : 'input_pwd')));
        input.resetValue();
        return;
      }
      Toast.loading();
      try {
        await PasswordSvc.check(password);
        await onConfirmed(password);
        close();
      } catch (error) {
        Toast.dismiss(() => Toast.show((error as Error).message));
        input.resetValue();
      }
    },
  });
}
