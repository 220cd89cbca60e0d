import { Features } from '../../../src/core/rights/Features';
import type { Handlers } from '../../core/forms/handlers';
import { allow } from '../../core/people/rights';
import { refuse } from '../../core/people/session';
import { saveSetting, settingOf } from '../../core/records/record';

/** What a shop says about itself to whoever writes for it. */
const SELF = 'aiShopSelf';

export default {
  'vx-rofa-ai-shop-getSelfConfig': (_form, session) => settingOf(SELF, session),
  'vx-rofa-ai-shop-saveSelfConfig': allow(Features.funcSetting.setting, saveSetting(SELF)),
  'vx-rofa-ai-shop-writeText': () => refuse('本机服务器没有接入文本服务，暂时不能代写文案'),
} satisfies Handlers;
