import { userAlert } from '../../components/popup/userAlert';
import { AppStorage } from '../../core/AppStorage';
import { captureSession } from '../../core/loading/captureSession';
import { reloadParameters } from '../../core/parameters/parameterLoaders';
import { saveParameter } from '../../core/parameters/saveParameter';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';

/** Stays behind when the application ends while the member card is off for a clearing. */
const key = () => `vipCardClosed-${stores.commonStore.unitId}`;

export const vipCardMark = {
  set: () => AppStorage.save({ key: key(), data: true }),
  remove: () => AppStorage.remove({ key: key() }).catch(() => undefined),
};

/** Asks the boss whether the member card comes back that a clearing left off. */
export async function offerVipCardAgain() {
  const isSameSession = captureSession();
  const isMarked = await AppStorage.load({ key: key() }).catch(() => false);
  if (!isMarked || !stores.userStore.isBoss()) return;
  await reloadParameters(['enable_vip_card']);
  if (!isSameSession()) return;
  if (stores.commonStore.businessParams.enable_vip_card === '1') {
    await vipCardMark.remove();
    return;
  }
  let isAnswered = true;
  const wantsIt = await userAlert({
    message: t('openVipCardAgain'),
    confirmBtnTxt: t('open'),
    onSuppressed() {
      isAnswered = false;
    },
  }).then(
    () => true,
    () => false,
  );
  if (!isAnswered || !isSameSession()) return;
  if (wantsIt) await saveParameter('enable_vip_card', true);
  await vipCardMark.remove();
}
