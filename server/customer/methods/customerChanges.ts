import { Features } from '../../../src/core/rights/Features';
import { HIDDEN } from '../../../src/core/texts/hidden';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { may, need } from '../../core/people/rights';
import { listRecords } from '../../core/records/record';
import { say, sayFigure } from '../../core/texts/say';
import type { Change } from '../customerChanges';
import { customerView } from '../customerView';
import { getParty } from '../parties';
import { FOLLOW_UP_WAYS } from './customerCare';

const NUMBERS = ['mobile', 'contactPhone'];
/** Their values are words of the server, all others what people have written. */
const NAMED = ['gender', 'vipFlag', 'flag', 'isDefault', 'docIds'];

/** "小宝 性别": whose it is, before what it is. */
const sayLast = (caption: string) => {
  const place = caption.lastIndexOf(' ') + 1;
  return caption.slice(0, place) + say(caption.slice(place));
};

/** "电话 明天来取": on which way, before what somebody wrote. */
const sayFirst = (text = '') => {
  const [way, ...rest] = text.split(' ');
  return [FOLLOW_UP_WAYS.includes(way) ? say(way) : way, ...rest].join(' ');
};

const changes: HandlerOf<'vx-rofa-changeLog-listByCust'> = ({ custId, ...form }, session) => {
  need(Features.customer.query, session);
  const { id } = getParty('sc_user_cust', custId, session);
  const seesNumber = may(Features.customer.checkPhone, session);
  const shown = ({ field, caption, old, new: now }: Change, isOfRelative: boolean) => {
    const isVeiled = !seesNumber && NUMBERS.includes(field);
    const [before, after] = [old, now].map((text) => {
      if (isVeiled) return text && HIDDEN;
      if (field === 'followUp') return sayFirst(text);
      if (field === 'discount') return sayFigure(text);
      return NAMED.includes(field) ? say(text) : text;
    });
    return {
      field,
      caption: isOfRelative ? sayLast(caption) : say(caption),
      old: before,
      new: after,
    };
  };
  return listRecords('custChange', { ...form, custId: id }, session, {
    optional: ['custId'],
    each: (entry) => ({
      ...entry,
      bizType: say(entry.bizType),
      changes: entry.changes.map((change: Change) =>
        shown(change, entry.bizType === '修改家庭成员'),
      ),
    }),
  });
};

export default {
  'vx-rofa-changeLog-listByCust': changes,
  'vx-ui-selfView-getRofaSelfView': (_form, session) => customerView(session),
} satisfies Handlers;
