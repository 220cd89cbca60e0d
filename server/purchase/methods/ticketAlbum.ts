/*
 * Keeps the shop's album of photographed tickets: listing, reading, saving and deleting them, and
 * reading totals off a picture. Saving lays the fields that were sent over the stored ticket or
 * over empty defaults, so a form may hold just what changes. Reading, changing and deleting a
 * single ticket go through one check of its state and shop, and money is neither shown to nor
 * taken from who may not see purchase prices.
 */
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { withoutFigures } from '../../../src/core/rights/withoutFigures';
import type { Handlers } from '../../core/forms/handlers';
import { allow, maySee } from '../../core/people/rights';
import { refuse, type Session, writing } from '../../core/people/session';
import { amount } from '../../core/records/amounts';
import { withCaptions } from '../../core/records/captions';
import { once } from '../../core/records/once';
import { get, insert, type ListOptions, list, type Rec, update } from '../../core/records/record';
import { seenTicket, TICKET } from '../receipts';
import { totalsOnPicture } from '../ticketPictures';

const { purchase } = Features;

const ALBUM: ListOptions = {
  ofShop: true,
  // The shop comes from the session, whatever the form says.
  where: (_form, { shopId }) => ({ shopId }),
  search: ['suppId', 'rem'],
  orderBy: 'createdDate desc',
  each: (ticket, session) => seenTicket(ticket, session),
};

/**
 * Empty parts fall out, so 'a,,b' gives a and b, and a missing value gives no ids at all.
 */
const idsOf = (docId: unknown) =>
  String(docId ?? '')
    .split(',')
    .filter(Boolean);

/** What was sent of a ticket; the rest stays as it is. */
function ticketFields(
  { docId, rem, suppId, flag, totalNum, totalMoney }: Partial<Rec<'ticketAlbum'>>,
  session: Session,
) {
  // A field that wasn't sent is left out here, while one sent empty is kept and clears the old
  // value.
  const fields: Partial<Rec<'ticketAlbum'>> = {};
  if (docId !== undefined) fields.docId = idsOf(docId).join();
  if (rem !== undefined) fields.rem = String(rem ?? '').slice(0, 200);
  if (suppId !== undefined) {
    // Looking the supplier up refuses an id that the unit doesn't have; 0 or an empty value takes
    // the supplier off the ticket.
    fields.suppId = Number(suppId) ? get('sc_org_supp', suppId, session).id : 0;
  }
  // Any other value becomes open, so a form can't set the negative flag that stands for a deleted
  // ticket.
  if (flag !== undefined)
    fields.flag = Number(flag) === TICKET.stored ? TICKET.stored : TICKET.open;
  if (totalNum !== undefined) fields.totalNum = amount(totalNum);
  // Nobody changes unseen what a ticket comes to.
  if (totalMoney !== undefined && maySee(Generals.purprice, session)) {
    fields.totalMoney = amount(totalMoney);
  }
  return fields;
}

/** Each shop has an album of its own. */
function ticketOf(id: unknown, session: Session) {
  const ticket = get('ticketAlbum', id, session);
  // A deleted ticket is reported as such before its shop is looked at.
  if (ticket.flag < 0) refuse('小票不存在或已作废');
  return ticket.shopId === session.shopId ? ticket : refuse('请切换到对应门店后再操作');
}

const saveTicket = once((form, session) => {
  const known = Number(form.id) > 0 ? ticketOf(form.id, session) : undefined;
  const empty = { docId: '', rem: '', suppId: 0, totalNum: 0, totalMoney: 0 };
  const fields = { ...(known ?? empty), ...ticketFields(form, session) };
  // Checked after merging: an edit without docId passes because the stored pictures count, but one
  // that sends it empty is refused.
  if (!fields.docId) refuse('请上传小票图片');
  const { id, ver } = known
    ? update('ticketAlbum', known.id, fields, session)
    : insert('ticketAlbum', fields, session);
  return { val: id, ver };
});

const deleteTicket = writing(({ id }, session) => {
  const ticket = ticketOf(id, session);
  // The record stays and is merely flagged; ticketOf refuses it from then on.
  return { val: update('ticketAlbum', ticket.id, { flag: -1 }, session).id };
});

export default {
  'vx-rofa-ticketAlbum-list': allow(purchase.query, list('ticketAlbum', ALBUM)),
  'vx-rofa-ticketAlbum-getById': allow(purchase.query, ({ id }, session) =>
    seenTicket(withCaptions([ticketOf(id, session)], session)[0], session),
  ),
  'vx-rofa-ticketAlbum-save': allow(purchase.add, saveTicket),
  'vx-rofa-ticketAlbum-delete': allow(purchase.add, deleteTicket),
  'vx-rofa-xin-parseTicketLite': allow(purchase.add, ({ bizDocId }, session) => {
    const totals = totalsOnPicture(bizDocId, session);
    return maySee(Generals.purprice, session) ? totals : withoutFigures(totals);
  }),
} satisfies Handlers;
