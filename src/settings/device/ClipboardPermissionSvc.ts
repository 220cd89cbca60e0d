import { AppAlert } from '../../components/popup/AppAlert';
import { AppStorage } from '../../core/AppStorage';
import { t } from '../../core/texts/i18n';
import { device } from '../../platform/device';

const key = 'cliPermissionKey';

type Answer = 'granted' | 'denied';

/** Whether the user lets the application look into the clipboard, on systems that warn of it. */
export const ClipboardPermissionSvc = {
  isAsking: false,

  getPermission: (): Promise<Answer | ''> =>
    AppStorage.load<Answer>({ key })
      .then((answer) => answer ?? '')
      .catch(() => ''),

  isIOS14: () => device.os === 'ios' && Number(device.systemVersion.split('.')[0]) > 13,

  savePermission: (allowed: boolean) =>
    AppStorage.save({ key, data: allowed ? 'granted' : 'denied' }),

  async requestPermission(): Promise<Answer | 'asking'> {
    const service = ClipboardPermissionSvc;
    if (!service.isIOS14()) return 'granted';
    const known = await service.getPermission();
    if (known) return known;
    if (service.isAsking) return 'asking';
    service.isAsking = true;
    return new Promise((resolve) => {
      const answer = (allowed: boolean) => async () => {
        service.isAsking = false;
        const result = allowed ? 'granted' : 'denied';
        await service.savePermission(allowed).catch(() => undefined);
        const done = () => resolve(result);
        const buttons = [{ text: t('confirm'), onPress: done }];
        AppAlert.alert(t('setSuccess'), t('pathSetTip'), buttons, { onSuppressed: done });
      };
      AppAlert.alert(
        t('applyForAccessClipboard'),
        t('applyForAccessClipboardTip'),
        [
          { text: t('notAllow'), onPress: answer(false) },
          { text: t('allow'), onPress: answer(true) },
        ],
        {
          // Nobody was asked, so the next caller may.
          onSuppressed() {
            service.isAsking = false;
            resolve('denied');
          },
        },
      );
    });
  },
};
