import { MultiInputDialog } from '../../components/popup/MultiInputDialog';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { Validators } from '../../core/texts/Validators';
import { passwordFault } from '../../home/guides/passwordFault';
import { authApi } from '../../login/authApi';
import { faceIDStoreInstance } from '../../login/biometric/FaceIDStore';
import { PasswordSvc } from '../../login/PasswordSvc';
import { sendPassword } from '../../staff/detail/passwordDialogs';
import { staffApi } from '../../staff/staffApi';

/** For an account that was only logged in to with codes so far. */
export function setFirstPassword(onSet: () => void) {
  MultiInputDialog.show({
    title: t('set_pwd'),
    options: [{ hint: t('passwordRules'), keyboardType: 'default' }],
    closeWhenConfirm: false,
    onConfirm([password], close, controls) {
      if (Validators.isAccountPwd(password)) {
        const save = () => PasswordSvc.setFirst(password).then(onSet);
        return sendPassword(save, close, controls);
      }
      Toast.show(t('passwordLimit'));
      controls.resetValue();
    },
  });
}

/**
 * Gives the boss a new password without the old one. Whoever finds his phone unlocked could do so too:
 * hence the code that goes to his number.
 */
export async function resetOwnPassword() {
  const { loginName = '', userId } = stores.userStore.user ?? {};
  await withLoading(() => authApi.sendVerifyCode({ mobile: loginName }));
  MultiInputDialog.show({
    title: t('resetPassword'),
    message: t('codeSentTo', { mobile: loginName }),
    options: [
      { hint: t('passwordRules'), keyboardType: 'default' },
      { hint: t('inputSmsCode'), keyboardType: 'number-pad', isPlain: true },
    ],
    closeWhenConfirm: false,
    isAutoFocusFirstInput: true,
    onConfirm([newPassword, verifyCode], close, controls) {
      const fault = passwordFault(newPassword, true);
      if (fault || !verifyCode.trim()) {
        const refusal = fault === 'input_pwd' ? 'passwordLimit' : fault;
        Toast.show(t(refusal ?? 'inputSmsCode'));
        if (fault) controls.resetValue();
        return;
      }
      const save = async () => {
        const form = { staffId: userId, newPassword, bdomainCode: 'qtr', verifyCode };
        await staffApi.updateStaffLoginPwd(form);
        await faceIDStoreInstance.followPassword(newPassword);
      };
      return sendPassword(save, close, controls);
    },
  });
}
