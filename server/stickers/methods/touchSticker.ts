import { Features } from '../../../src/core/rights/Features';
import type { StickerFunction } from '../../../src/stickers/stickerFunctions';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow } from '../../core/people/rights';
import { type Handler, refuse, type Session, writing } from '../../core/people/session';
import { once } from '../../core/records/once';
import { count, insert, list, listRecords, update } from '../../core/records/record';
import { say } from '../../core/texts/say';
import { withContent } from '../functionContent';
import {
  bindSticker,
  changedFunctions,
  makeStickers,
  newStickersPath,
  ownSticker,
  type StoredFunction,
  saveFunctions,
  seenSticker,
  stickerRow,
  unboundCodes,
} from '../stickers';
import { OPENING, visits } from '../visits';

const { query } = Features.touchStickers;

const NEW_STICKERS = 5;

/** Nobody sells more of them here: once all are bound, there are new ones. */
const mayCollect = (session: Session) =>
  !count('stickerOrder', {}, session) || !unboundCodes().length;

const listStickers: HandlerOf<'vx-rofa-touchSticker-list'> = (form, session) => ({
  ...listRecords('touchSticker', form, session, {
    search: ['name', 'subTitle', 'code', 'shopId'],
    each: (sticker) => stickerRow(sticker, session),
  }),
  canPickUp: mayCollect(session),
  // It is shown to nobody else.
  printPage: session.origin.replace(/(?<=\/\/)(\[.+\]|[^:]+)/, 'localhost') + newStickersPath,
});

const saveNames: Handler = ({ code, name, subTitle }, session) => {
  const { id } = ownSticker(code, session);
  if (name !== undefined && !String(name).trim()) refuse('请输入标题');
  const given = Object.entries({ name, subTitle }).filter(([, text]) => text !== undefined);
  update(
    'touchSticker',
    id,
    Object.fromEntries(given.map(([field, text]) => [field, String(text).trim().slice(0, 50)])),
    session,
  );
  return { val: id };
};

const saveFuncs: Handler = ({ code, added, removed, order }, session) => {
  const sticker = ownSticker(code, session);
  const fresh = (added ?? []).map(({ type, title, subTitle }: StickerFunction) => ({
    type,
    title: String(title ?? ''),
    subTitle: String(subTitle ?? ''),
  }));
  const funcs = changedFunctions(sticker.funcs, { added: fresh, removed, order });
  return { val: saveFunctions(sticker, funcs, session).id };
};

const saveFunc: Handler = ({ code, func }, session) => {
  const sticker = ownSticker(code, session);
  const funcs: StoredFunction[] = sticker.funcs;
  if (!funcs.some(({ type }) => type === func?.type)) refuse('该功能已从贴纸中移除');
  const changed = funcs.map((one) =>
    one.type === func.type ? withContent(one, func, session) : one,
  );
  return { val: saveFunctions(sticker, changed, session).id };
};

const statistics: Handler = ({ code }, session) => {
  const { funcs } = ownSticker(code, session);
  const shown = [{ type: OPENING, title: say('打开次数') }, ...(funcs as StoredFunction[])];
  return {
    rows: shown.map(({ type, title }) => ({ type, title, ...visits(code, type) })),
  };
};

const collect: Handler = ({ name, mobile, address }, session) => {
  if (!mayCollect(session)) refuse('您的店铺已领取过贴纸');
  const given = [name, mobile, address].map((text) =>
    String(text ?? '')
      .trim()
      .slice(0, 200),
  );
  // Whoever knows that nothing is sent doesn't say where to.
  if (given.some(Boolean) && !given.every(Boolean)) refuse('请填写收件人、电话和地址');
  const order = { name: given[0], mobile: given[1], address: given[2] };
  const { id } = insert('stickerOrder', order, session);
  makeStickers(NEW_STICKERS);
  return { val: id };
};

export default {
  'vx-rofa-touchSticker-list': allow(query, listStickers),
  'vx-rofa-touchSticker-get': allow(query, ({ code }, session) => seenSticker(code, session)),
  'vx-rofa-touchSticker-bind': allow(query, writing(bindSticker)),
  'vx-rofa-touchSticker-save': allow(query, writing(saveNames)),
  'vx-rofa-touchSticker-saveFuncs': allow(query, writing(saveFuncs)),
  'vx-rofa-touchSticker-saveFunc': allow(query, writing(saveFunc)),
  'vx-rofa-touchSticker-stat': allow(query, statistics),
  'vx-rofa-touchSticker-collect': allow(query, once(collect)),
  'vx-mdm-org-shop-list-forVornexTouchSticker': allow(
    query,
    list('shop', { orderBy: 'showOrder', each: ({ id, name }) => ({ id, name }) }),
  ),
} satisfies Handlers;
