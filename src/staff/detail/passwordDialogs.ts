import { MultiInputDialog } from '../../components/popup/MultiInputDialog';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { Validators } from '../../core/texts/Validators';
import { passwordFault } from '../../home/guides/passwordFault';
import { faceIDStoreInstance } from '../../login/biometric/FaceIDStore';
import { PasswordSvc } from '../../login/PasswordSvc';
import { changeFault } from './changeFault';

type Controls = { resetValue: () => void };

/** The dialog stays until the server has taken the password. */
export async function sendPassword(
  save: () => Promise<unknown>,
  close: () => void,
  { resetValue }: Controls,
) {
  Toast.loading();
  try {
    await save();
    Toast.success(t('changeSuccess'));
    close();
  } catch (error) {
    Toast.dismiss(() => Toast.show((error as Error).message));
    resetValue();
  }
}

/** Gives somebody else a new password. */
export const resetPassword = (save: (password: string) => Promise<unknown>) =>
  askPassword('resetPassword', save);

function askPassword(title: TextKey, save: (password: string) => Promise<unknown>) {
  MultiInputDialog.show({
    title: t(title),
    options: [{ hint: t('passwordRules'), keyboardType: 'default' }],
    closeWhenConfirm: false,
    isAutoFocusFirstInput: true,
    onConfirm([password], close, controls) {
      const fault = passwordFault(password, stores.userStore.isBoss());
      if (!fault) return sendPassword(() => save(password), close, controls);
      Toast.show(t(Validators.isAccountPwd(password) ? fault : 'passwordLimit'));
      if (!Validators.isAccountPwd(password)) controls.resetValue();
    },
  });
}

/** Changes the password of whoever is logged in, or sets the first one. */
export async function changePassword(oldPassword = '') {
  const isSet = await withLoading(() => PasswordSvc.isSet());
  if (isSet === false) return askPassword('setPassword', (next) => updateOwn('', next));
  askToChange(oldPassword);
}

async function updateOwn(old: string, next: string) {
  await PasswordSvc.change(old, next);
  await faceIDStoreInstance.followPassword(next);
}

/** Asks for the old password and the new one. */
export function askToChange(oldPassword = '') {
  MultiInputDialog.show({
    title: t('changePassword'),
    options: [{ hint: t('oldPassword'), value: oldPassword }, { hint: t('passwordRules') }],
    closeWhenConfirm: false,
    isAutoFocusFirstInput: true,
    onConfirm([old, next], close, controls) {
      const fault = changeFault(old, next);
      if (!fault) return sendPassword(() => updateOwn(old, next), close, controls);
      Toast.show(t(fault));
      controls.resetValue();
    },
  });
}
