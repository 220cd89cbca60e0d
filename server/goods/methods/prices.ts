/*
 * Keeps the rows that say how a mall price is made from a price type of the shop. A row without a
 * mall price type is the shop's standard one and is found by that lack; the others have an id and
 * a list of their own. Saving and enabling both check the shop's price type before they write.
 */
import { Features } from '../../../src/core/rights/Features';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow } from '../../core/people/rights';
import type { Session } from '../../core/people/session';
import { once } from '../../core/records/once';
import { onlyFields } from '../../core/records/onlyFields';
import {
  belongsToShop,
  flag,
  get,
  getOne,
  idsIn,
  listRecords,
  records,
  saveRecord,
} from '../../core/records/record';
import { checkPriceType } from '../usablePriceType';

/** From which price of the shop a mall price is made, unless another row says so. */
const STANDARD = { localPriceTypeId: 1, percentage: 1, addition: 0, pricedec: 0 };

belongsToShop('mallPriceMap');

/**
 * A missing mallPriceTypeId and one of 0 both count as standard.
 */
const standardRow = (session: Session) =>
  records('mallPriceMap', {}, session).find(
    (row) => row.shopId === session.shopId && !row.mallPriceTypeId,
  );

/**
 * What a form may set. The id is handed over beside these, since for the standard row it doesn't
 * come from the form.
 */
const RULE = 'mallPriceTypeId mallPriceTypeName localPriceTypeId percentage addition pricedec';

const saveMallPrice: HandlerOf<'vx-mallPriceMap-save', 'id' | 'mallPriceTypeId'> = (
  form,
  session,
) => {
  const isStandard = !form.id && !form.mallPriceTypeId;
  // The standard row is looked up, so that saving it again changes the same row and doesn't add a
  // second one.
  const id = isStandard ? standardRow(session)?.id : form.id;
  checkPriceType(form.localPriceTypeId, session);
  const saved = saveRecord('mallPriceMap', { ...onlyFields(form, RULE), id }, session);
  return { val: saved.id };
};

const enableMallPrices: HandlerOf<'vx-mallPriceMap-enable'> = (form, session) => {
  // Goes through all the rows before any is enabled, so one refused price type leaves the others
  // as they were too. The price type may have changed since the row was saved.
  for (const id of idsIn(form)) {
    checkPriceType(get('mallPriceMap', id, session).localPriceTypeId, session);
  }
  return flag('mallPriceMap', 1)(form, session);
};

/** The mall's prices, without the shop's standard one, which has a page of its own. */
const mallPrices: HandlerOf<'vx-mallPriceMap-findList'> = (form, session) =>
  listRecords('mallPriceMap', form, session, {
    where: { shopId: session.shopId, mallPriceTypeIdGte: 1 },
    optional: ['mallPriceTypeId'],
    orderBy: 'mallPriceTypeId',
  });

/**
 * Stored fields win over STANDARD. A shop without a row of its own gets price type 1, percentage 1
 * and nothing added.
 */
export default {
  'vx-mallPrice-getDefaultSMallPrice': (_form, session) => ({
    ...STANDARD,
    ...standardRow(session),
  }),
  'vx-mallPriceMap-save': allow(Features.funcSetting.setting, once(saveMallPrice)),
  'vx-mallPriceMap-findList': mallPrices,
  'vx-mallPriceMap-getById': getOne('mallPriceMap'),
  'vx-mallPriceMap-enable': allow(Features.funcSetting.setting, enableMallPrices),
  'vx-mallPriceMap-disable': allow(Features.funcSetting.setting, flag('mallPriceMap', 0)),
} satisfies Handlers;
