import { MultiInputDialog } from '../../components/popup/MultiInputDialog';
import { Toast } from '../../components/popup/Toast';
import { t } from '../../core/i18n';
import { saveParameter } from '../../core/saveParameter';
import { checkLoginPwd } from '../../net/sessionSvc';

const CODE = /^[A-Za-z0-9]{4,16}$/;

/** Whoever gives a new code must know the boss's password. */
export async function saveSecurityCode(password: string, code: string) {
  if (!CODE.test(code)) throw new Error(t('securityCodeRule'));
  await checkLoginPwd(password);
  await saveParameter('rofa_security_code', code);
}

export function changeSecurityCode() {
  MultiInputDialog.show({
    title: t('securityCode'),
    message: t('securityCodeUse'),
    options: [{ hint: t('input_pwd') }, { hint: t('newSecurityCode') }],
    closeWhenConfirm: false,
    isAutoFocusFirstInput: true,
    async onConfirm([password, code], close, { resetValue }) {
      Toast.loading();
      try {
        await saveSecurityCode(password, code);
        close();
        Toast.success(t('saveSuccess'));
      } catch (error) {
        resetValue();
        Toast.dismiss(() => Toast.show((error as Error).message));
      }
    },
  });
}
