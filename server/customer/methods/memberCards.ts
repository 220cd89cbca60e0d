/*
 * Answers the requests around a shop's member card: reading it, listing templates, saving one,
 * choosing one and submitting it to WeChat. A card is a cardTemplate record, and the shop's own
 * record names the card in use by cardId. The function saveCard writes only the template, and
 * useCard is the step that points the shop to it. Cards on their way to the client pass through
 * shown, which adds the captions. Rights are put around the handlers in the table at the end, not
 * inside them.
 */
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { needService } from '../../core/outside';
import { saveParam } from '../../core/params';
import { allow, everybody } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { withCaptions } from '../../core/records/captions';
import { annotate, find, get, insert, type Rec, records, update } from '../../core/records/record';
import { visitorAddress } from '../../core/visitorAddress';
import {
  asMarketUser,
  builtInTemplates,
  CARD_AUDIT,
  cardFrom,
  cardOfShop,
  editVipCard,
  lookAtReviews,
  marketStep,
  memberCardAddress,
  savedOnce,
} from '../memberCards';

const shown = (cards: Partial<Rec<'cardTemplate'>>[], session: Session) =>
  withCaptions(cards, session);

/** What holders see of themselves, until the shop hides some of it. */
const ALL_SHOWN = { showScoreFlow: 1, showBalFlow: 1, showConsRecord: 1, showBal: 1, showScore: 1 };

const getCard: HandlerOf<'vx-amkt-fetchDefaultCardTemplate'> = ({ cardId }, session) => {
  const card = cardOfShop(cardId, session);
  if (!card) return undefined;
  // The stored switches are laid over ALL_SHOWN, so a card whose setting is { showBal: 0 } answers
  // with showBal 0 and the other four at 1. A card without settings shows everything.
  const { setting, ...known } = lookAtReviews(card, session);
  return shown([{ ...known, setting: { ...ALL_SHOWN, ...setting } }], session)[0];
};

const listTemplates: HandlerOf<'vx-amkt-fetchCardTemplate'> = ({ cardId }, session) => {
  const own = find('cardTemplate', cardId, session);
  return { rows: shown([...builtInTemplates, ...(own ? [own] : [])], session) };
};

const saveCard: Handler<
  Fields<'id' | 'shopName' | 'appId' | 'logoDocId' | 'modelDocId' | 'modelId' | 'setting'>
> = (form, session) => {
  // An id that is missing, 0 or not a number means a new card. The old record is read first
  // because cardFrom needs it, too.
  const old = Number(form.id) ? get('cardTemplate', form.id, session) : undefined;
  const fields = cardFrom(form, old, session);
  const { id } = old
    ? update('cardTemplate', old.id, fields, session)
    : insert('cardTemplate', fields, session);
  return { val: id };
};

const useCard: Handler<Fields<'cardId'>> = ({ cardId }, session) => {
  const { id } = get('cardTemplate', cardId, session);
  annotate('shop', session.shopId, { cardId: id }, session);
  return { val: id };
};

const submitToWeChat: HandlerOf<'vx-amkt-commitCardToWX'> = ({ cardId }, session) => {
  needService('messenger', session);
  const card = get('cardTemplate', cardId, session);
  if (!card.appId) refuse('会员卡未独立部署，不能提交微信');
  return {
    val: update('cardTemplate', card.id, { wxAuditFlag: CARD_AUDIT.running, looks: 0 }, session).id,
  };
};

const CARD_PARAMS = [
  'rofa_vip_card_hide_bill_pics',
  'rofa_vip_send_recharge_msg',
  'rofa_vip_send_sales_bill_msg',
] as const;

const saveCardParams: HandlerOf<'vx-amkt-saveVipCardParams'> = (form, session) => {
  for (const code of CARD_PARAMS) {
    // A code that the form leaves out turns into the text 'undefined' here and is skipped, so its
    // stored value stays. Both 1 and '1' are saved as '1'.
    if (['0', '1'].includes(String(form[code]))) {
      saveParam('shop', session.shopId, code, String(form[code]), session);
    }
  }
  return { val: 1 };
};

/**
 * Editing drops the id before saveCard sees the form, so it inserts a new template, while saving
 * with an id changes the existing one. A shop without a card gets 0 as its card id.
 */
export default {
  'vx-amkt-getShopCardId': (_form, session) => ({
    val: find('shop', session.shopId, session)?.cardId ?? 0,
  }),
  'vx-amkt-fetchDefaultCardTemplate': allow(everybody, asMarketUser(getCard)),
  'vx-amkt-fetchCardTemplate': asMarketUser(listTemplates),
  'vx-amkt-saveTemplate': marketStep(editVipCard, savedOnce(saveCard)),
  'vx-amkt-editCardTemplate': marketStep(
    editVipCard,
    savedOnce(({ id: _id, ...form }, session) => saveCard(form, session)),
  ),
  'vx-amkt-changeCard': marketStep(editVipCard, useCard),
  'vx-amkt-loadCardList': asMarketUser((_form, session) => ({
    rows: shown(records('cardTemplate', { flag: 1 }, session), session),
  })),
  'vx-amkt-getShareType': asMarketUser(() => ({ val: 0 })),
  'vx-amkt-fetchVIPCardShareURL': allow(
    everybody,
    asMarketUser((_form, session) => ({
      val: visitorAddress(session, memberCardAddress(session.shopId)),
    })),
  ),
  'vx-amkt-loadVipCardConnWxRelList': asMarketUser((_form, session) => ({
    rows: records('wechatApp', { flag: 1 }, session).map(({ appId, name }) => ({ appId, name })),
  })),
  'vx-amkt-commitCardToWX': marketStep(editVipCard, submitToWeChat),
  'vx-amkt-saveVipCardParams': allow(editVipCard, saveCardParams),
} satisfies Handlers;
