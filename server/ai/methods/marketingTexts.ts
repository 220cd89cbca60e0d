/*
 * Keeps what a shop says about itself and has texts for its customers written by the outside
 * service. The writing request takes that description from its own `config` field and doesn't read
 * the saved setting, so the caller must send it along.
 */
import { Features } from '../../../src/core/rights/Features';
import { hasTextService, type Said, writeOutside } from '../../core/background/textService';
import type { Handlers } from '../../core/forms/handlers';
import { allow } from '../../core/people/rights';
import { type Handler, refuse } from '../../core/people/session';
import { saveSetting, settingOf } from '../../core/records/record';

/** What a shop says about itself to whoever writes for it. */
const SELF = 'aiShopSelf';

const TASK = `You write texts with which a clothing shop addresses its customers. Make up no prices or offers.
They are copied as they stand: plain text without markup.`;

const writeText: Handler = ({ kind, question, messages = [], config }) => {
  if (!hasTextService()) refuse('本机服务器没有接入文本服务，暂时不能代写文案');
  // An absent kind is filtered out before the lines are joined.
  const about = [
    TASK,
    kind && `Kind of text: ${kind}`,
    `What the shop says about itself: ${JSON.stringify(config ?? {})}`,
  ];
  // The new question goes last, after the earlier talk it refers to.
  const talk: Said[] = [...messages, { role: 'user', content: String(question) }];
  // An empty reply becomes a refusal, so the caller doesn't get a blank text.
  return writeOutside(about.filter(Boolean).join('\n'), talk).then((text) =>
    text ? { text } : refuse('文本服务没有回答，请稍后再试'),
  );
};

export default {
  'vx-rofa-ai-shop-getSelfConfig': (_form, session) => settingOf(SELF, session),
  'vx-rofa-ai-shop-saveSelfConfig': allow(Features.funcSetting.setting, saveSetting(SELF)),
  'vx-rofa-ai-shop-writeText': writeText,
} satisfies Handlers;
