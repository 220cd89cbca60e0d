/*
 * Connects shops with the units that supply them, from either side: an upstream invites the shop's
 * business or shows a connection code to scan, and it decides on requests to join. What a form
 * sends is looked up again in the current list before anything happens, so an id that isn't in it
 * gets a sentence instead of an action.
 */
import { LanguageType } from '../../../src/print/LanguageType';
import { paperPictures } from '../../../src/print/paper/drawing';
import { markupOf } from '../../../src/print/paper/markup';
import { asUnit } from '../../chain/chainPartners';
import { connectCode } from '../../chain/connecting';
import { answerJoinRequest, invite, requestsFor, supplyingUnits } from '../../chain/membership';
import { escaped } from '../../core/documents/html';
import type { PageForm } from '../PageForm';
import type { Deed, Trade } from './Deed';

const option = (value: unknown, name: string) =>
  `<option value="${escaped(String(value))}">${escaped(name)}</option>`;

/** Invites the business of the shop: its owner is asked when he comes home. */
function inviteBuyer({ unit }: PageForm, { buyer, session }: Trade) {
  // A missing choice becomes NaN, which equals no id, so it ends in the sentence below.
  const upstream = supplyingUnits().find(({ id }) => id === Number(unit));
  if (!upstream) return '没有选择邀请方';
  invite(upstream.id, asUnit(buyer.buyerUnitId, buyer.buyerShopId, session));
  return `${upstream.name}已发出邀请`;
}

function codeOf({ session }: Trade) {
  // Only a seller whose own unit is among the supplying ones has a code; for others the form keeps
  // just its select.
  const upstream = supplyingUnits().find(({ id }) => id === session.unitId);
  if (!upstream) return '';
  const address = connectCode(session, upstream, session);
  const paper = { language: LanguageType.ZH, width: 42, pause: 0 };
  const code = markupOf(paper, [`{code:${address};option:qrcode,5,M}`]);
  // The same address stands beside the picture as text, for copying where nothing can scan it.
  return `${paperPictures(code)[0]}<label style="flex:1 1 100%">连接码 <input readonly style="width:80%" value="${escaped(address)}"></label>`;
}

const shopsOf = ({ rofaName, shops }: { rofaName: string; shops: { shopName: string }[] }) =>
  `${rofaName}：${shops.map(({ shopName }) => shopName).join('、')}`;

function admit({ request, isAdmitted }: PageForm, { session }: Trade) {
  const found = requestsFor(session.unitId).find(({ id }) => id === Number(request));
  if (!found) return '没有待审核的门店';
  // The form sends text, and "0" would count as true, hence the comparison with "1".
  answerJoinRequest(found, isAdmitted === '1', session);
  return `${shopsOf(found)} ${isAdmitted === '1' ? '已加入连锁' : '未通过审核'}`;
}

/** Whom an upstream supplies is agreed with the owner of the shop. */
export const joiningDeeds: Record<string, Deed> = {
  invite: {
    title: '邀请店铺建立连接，或让老板扫描连接码',
    fields: (trade) =>
      `<select name="unit">${supplyingUnits()
        .map(({ id, name }) => option(id, name))
        .join('')}</select>${codeOf(trade)}`,
    run: inviteBuyer,
  },
  admit: {
    title: '审核申请加入连锁的门店',
    fields: ({ session }) => {
      // Without requests there is no select; sending the form all the same finds none and says so.
      const requests = requestsFor(session.unitId);
      if (!requests.length) return '<span>没有待审核的门店</span>';
      return `<select name="request">${requests
        .map((request) => option(request.id, shopsOf(request)))
        .join(
          '',
        )}</select><select name="isAdmitted">${option(1, '同意加入')}${option(0, '不同意')}</select>`;
    },
    run: admit,
  },
};
