import { AppStorage } from '../core/AppStorage';
import { AppLogger } from '../core/usage/AppLogger';
import { sounds } from '../platform/sounds';

const ALLOW_SOUND = 'allowSound';

/** Tells by ear what came of a step, where the user hasn't switched that off on this device. */
export const OperationSounds = {
  async playSound(fileName: string) {
    if (!(await OperationSounds.checkAllowSound())) return;
    try {
      await sounds.play(fileName);
    } catch (error) {
      AppLogger.logDefault(`播放提示音失败：${(error as Error).message}`);
    }
  },

  playSuccessSound: () => OperationSounds.playSound('opreation_success.mp3'),
  playFailureSound: () => OperationSounds.playSound('opreation_failured.mp3'),
  playAddMatSuccessSound: () => OperationSounds.playSound('add_mat_success.mp3'),
  playAddMatFailureSound: () => OperationSounds.playSound('add_mat_failure.mp3'),
  playVipShopMessage: () => OperationSounds.playSound('vip_shop_message.mp3'),

  checkAllowSound: () => AppStorage.load<boolean>({ key: ALLOW_SOUND }).catch(() => true),

  setAllowSound: (isAllowed: boolean) => AppStorage.save({ key: ALLOW_SOUND, data: isAllowed }),
};
