import { Features } from '../../../src/core/rights/Features';
import { editorRights } from '../../../src/goods/editor/goodsRights';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { param, saveParam } from '../../core/params';
import {
  allow,
  anyOf,
  bossOnly,
  everybody,
  isEdit,
  may,
  type Right,
} from '../../core/people/rights';
import { type Handler, refuse, type Session, writing } from '../../core/people/session';
import { once } from '../../core/records/once';
import { find, get, idsIn, list, update } from '../../core/records/record';
import { askToBringBack, isDeleted, withCodeOfItsOwn } from '../deletedGoods';
import { derivedPrices } from '../goodsPrices';
import { MOST_CHARACTERS, noTextService, ownStyle, writeDescriptions } from '../goodsTexts';
import { makeSkusNow } from '../newSkus';
import { saveStyle } from '../saveStyle';
import { maySeeRow, styleDetail } from '../styleDetail';
import type { StyleForm } from '../styleForm';
import { isKnownIn, shopsOfGroup } from '../styleShops';

import { shopAskedFor } from './goodsList';

const changeRight = anyOf(editorRights);

/** What is changed asks rights of its own, field by field. */
const editorRight: Right = (form, session) =>
  isEdit(form, form.id ?? form.tenantSpuId, session)
    ? changeRight(form, session)
    : Features.goods.add;

const shopsWithout = (spuGroup: unknown, tenantSpuId: unknown, session: Session) => {
  const style = find('dres_style', tenantSpuId, session);
  return shopsOfGroup(spuGroup, session)
    .filter(({ id }) => !style || !isKnownIn(style, id))
    .map(({ id, name }) => ({ id, name }));
};

/** The prices that a person may see of those that follow from what was typed. */
const calculate: HandlerOf<'vx-dres-spu-autoCalcPrices'> = ({ purPrice, ...form }, session) => {
  // Nobody learns by trial how a price follows from the purchase price.
  const given = maySeeRow('purPrice', session) ? { ...form, purPrice } : form;
  return Object.fromEntries(
    Object.entries(derivedPrices(given, session)).filter(([field]) => maySeeRow(field, session)),
  );
};

/** Goods that the shop doesn't have are shown to those only who may look into other shops. */
const showStyle: HandlerOf<'vx-dres-fetchGoodsDetails', 'tenantSpuId'> = (form, session) => {
  const style = get('dres_style', form.id ?? form.tenantSpuId, session);
  const shopId = shopAskedFor(form, session);
  const isKnown = isKnownIn(style, session.shopId);
  if (!isKnown && !may(Features.other.showMultiShopStock, session)) refuse('本店没有此货品');
  makeSkusNow([style.id], session);
  return styleDetail(style, shopId, session);
};

const LAYOUT = 'goodsEditorLayout';

/** Which rows the goods editor shows in this shop, once the boss has chosen them. */
const editorLayout: Handler = (_form, session) => {
  const tds = param('shop', session.shopId, LAYOUT);
  return tds ? { selfView: { id: session.shopId, tds } } : {};
};

const saveLayout = writing(({ tds }: Fields<'tds'>, session) => {
  saveParam('shop', session.shopId, LAYOUT, tds, session);
  return { val: session.shopId };
});

/** Somebody else may have deleted the goods since they were opened, or have some with the same code. */
const saveEdited: Handler<StyleForm> = (form, session) => {
  const style = find('dres_style', form.id ?? form.tenantSpuId, session);
  if (style && isDeleted(style)) askToBringBack([style.id], form, session);
  const isNewGoods = !style && !form.spuCommonDto?.servFlag;
  return saveStyle(isNewGoods ? withCodeOfItsOwn(form, session) : form, session);
};

const saveDescriptions = writing(({ list: given }: Fields<'list'>, session) => {
  for (const { id, imgTxt } of given ?? []) {
    const style = ownStyle(id, session);
    const text = String(imgTxt ?? '').slice(0, MOST_CHARACTERS);
    update('dres_style', style.id, { imgTxt: text }, session);
  }
  return {};
});

export default {
  'vx-dres-getAiDescribe': allow(changeRight, writeDescriptions),
  'vx-rofa-genAIDesc': noTextService,
  'vx-dres-saveAiIntelligentDesc': allow(changeRight, saveDescriptions),
  'vx-dres-fetchGoodsDetails': allow(everybody, showStyle),
  'vx-dres-saveGoods': allow(editorRight, once(saveEdited)),
  'vx-dres-spu-autoCalcPrices': calculate,
  'vx-dres-loadSpuGroups': list('spuGroup', { orderBy: 'id' }),
  'vx-dres-findShopsWithoutSpu': ({ spuGroup, tenantSpuId }, session) => ({
    rows: shopsWithout(spuGroup, tenantSpuId, session),
  }),
  'vx-dres-findShopsWithoutSpuBatch': ({ spuGroup, tenantSpuIds }, session) => ({
    rows: idsIn({ ids: tenantSpuIds }).map((id) => ({
      v1: id,
      v2: shopsWithout(spuGroup, id, session),
    })),
  }),
  'vx-dres-getGoodUIConfig': editorLayout,
  'vx-dres-saveUIConfig': allow(bossOnly, saveLayout),
} satisfies Handlers;
