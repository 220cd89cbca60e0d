import { track } from '../../core/usage/track';
import type { SpuRange } from './ActivityApi';
import type { ActivityKind } from './activityKinds';
import { ActivityType } from './activityRule';

/** Where the editor was opened from, if that counts. */
export type EditorOrigin = 'copy' | 'smartTag';

interface Saved {
  isNew: boolean;
  from?: EditorOrigin;
  spuRange?: SpuRange;
}

/** What lay about is put on offer by these. */
const MADE_OF_TAGGED: Partial<Record<ActivityType, string>> = {
  [ActivityType.countPrice]: '成功创建N元任选活动',
  [ActivityType.buyXFreeY]: '创建买X免Y活动',
};

export function trackSavedActivity({ type, event }: ActivityKind, saved: Saved) {
  const { isNew, from, spuRange } = saved;
  const step = from === 'smartTag' && MADE_OF_TAGGED[type];
  if (step) return track('UA_DIARY_GOODS_SMART_TAG', { step });
  if (type !== ActivityType.buyXFreeY) {
    return track(event, { step: `${isNew ? '创建' : '修改'}活动(${spuRange})` });
  }
  const done = isNew ? `${from === 'copy' ? '复制' : ''}创建` : '编辑';
  track(event, { step: `${done}买X免Y活动` });
}
