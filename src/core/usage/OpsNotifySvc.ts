import { operation } from '../../net/operation';

const push = operation('vx-rofa-common-pushDingTalkNotify');

const MESSAGES = {
  OPEN_ONLINE_PAY_GUILD: '用户打开了移动扫码收款开通引导页',
  OPEN_AI_COVER: '打开AI穿版消息',
};

/** Tells the maker's people that somebody looks at a guide, so that they can help. */
export const OpsNotifySvc = {
  push: (scene: keyof typeof MESSAGES) =>
    void OpsNotifySvc.pushWithSceneAndMsg(scene, MESSAGES[scene]),

  async pushWithSceneAndMsg(scene: string, message: string) {
    await push({ message, scene }).catch(() => undefined);
  },
};
