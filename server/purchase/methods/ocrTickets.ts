/*
 * Turns a photograph or a link into a stored task, which ends up with a bill, with a barcode, or
 * with the reason why nothing was found. Saving calls read, which looks up labels by their barcode
 * and other pictures by the bills behind them, then stores the task and a message for the sender.
 * A label can afterwards be opened in the goods editor, where goods the shop has already come
 * before those of a supplier. Rights depend on the kind of task, since a label leads to new goods
 * and a bill to a purchase.
 */
import { Features } from '../../../src/core/rights/Features';
import type { TheirGoods } from '../../chain/wholesale';
import { TaskState } from '../../core/background/tasks';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { reaches, whyUnreached } from '../../core/outside';
import { allow, type Right } from '../../core/people/rights';
import { refuse, type Session, writing } from '../../core/people/session';
import { withCaptions } from '../../core/records/captions';
import { rows } from '../../core/records/db';
import { once } from '../../core/records/once';
import { find, flag, get, idsIn, insert, list, type Rec } from '../../core/records/record';
import { say } from '../../core/texts/say';
import { barcodeCarriers } from '../../goods/barcodeCarriers';
import { styleDetail } from '../../goods/styleDetail';
import { isKnownIn } from '../../goods/styleShops';
import { styleOf } from '../../goods/styles';
import { PHOTO } from '../receipts';
import { suppliedStyles } from '../supplierGoods';
import { billsBehind, billsOnPicture, codesOnPicture, SAME_NUMBER } from '../ticketPictures';

const { purchase, goods } = Features;

/** The style of a supplier of the unit that has a barcode, as lines with its colours and sizes. */
function labelled(barcode: unknown, session: Session): TheirGoods[] {
  // Looks only in units that have the session's unit as a customer with flag 1. The barcode is
  // bound as a string because SQLite doesn't find a JSON text equal to a number.
  const [style] = rows<{ data: string }>(
    `SELECT style.data FROM rec detail JOIN rec style
       ON style.id = json_extract(detail.data, '$.tenantSpuId') AND style.flag = 1
     WHERE detail.kind = 'dres_style_detail' AND json_extract(detail.data, '$.barcode') = ?
     AND detail.unitId IN (SELECT unitId FROM rec WHERE kind = 'sc_user_cust' AND flag = 1
       AND json_extract(data, '$.buyerUnitId') = ?)`,
    String(barcode),
    session.unitId,
  ).map(({ data }) => JSON.parse(data) as Rec<'dres_style'>);
  if (!style) return [];
  // The colour and size ids are those of the supplier's unit, so the captions have to be looked up
  // with his unitId and not with the buyer's.
  const seller = { ...session, unitId: style.unitId };
  // Takes the whole style and not just the size on the label: one barcode of a style with six
  // sizes in use gives six lines.
  const skus = rows<{ data: string }>(
    `SELECT data FROM rec WHERE kind = 'dres_style_detail' AND flag = 1
     AND json_extract(data, '$.tenantSpuId') = ?`,
    style.id,
  ).map(({ data }) => JSON.parse(data) as Rec<'dres_style_detail'>);
  const { code: dresCode, name: dresName, docId, stdprice1: realPrice } = style;
  const lines = skus.map(({ tenantSpuId, colorId, sizeId, barcode: own }) => ({
    tenantSpuId,
    colorId,
    sizeId,
    barcode: own,
    dresCode,
    dresName,
    docId,
    num: 0,
    money: 0,
    realPrice,
  }));
  return withCaptions(lines, seller);
}

/** The shop's own goods with the barcode of a label. */
function ownLabelled({ barcode }: Fields<'barcode'>, session: Session) {
  const style = styleOf(barcodeCarriers([barcode], session).get(barcode), session);
  // Goods that this shop doesn't know count as not found, so showLabel goes on to the supplier's
  // goods and labelExistSpu answers 0.
  return style && isKnownIn(style, session.shopId) ? style : undefined;
}

/** What the goods editor shows of a label: the goods that have it, or new ones. */
const showLabel: HandlerOf<'vx-dres-getPreviewSpu'> = writing(({ id }, session) => {
  const ticket = get('ocrTicket', id, session);
  const own = ownLabelled(ticket, session);
  if (own) return styleDetail(own, session.shopId, session);
  const [style] = suppliedStyles(labelled(ticket.barcode, session), session);
  // From here on style has to exist, and skus[0] below relies on it having at least one colour and
  // size.
  if (!style) refuse('吊牌上没有识别到货品');
  const { providerStyleCode: code, providerStyleName: name, colorSizeDetails: skus } = style;
  // Each colour comes back once for every size it has. Two colours in three sizes are six lines,
  // but give two colour ids and three size ids, joined by commas.
  const codes = (field: 'colorId' | 'sizeId') => [...new Set(skus.map((sku) => sku[field]))].join();
  const [pictures] = withCaptions([{ docId: style.spuOrigDocId }], session);
  return {
    tenantSpuId: 0,
    spuCommonDto: {
      code,
      name,
      flag: 1,
      colorIds: codes('colorId'),
      sizeIds: codes('sizeId'),
      purPrice: skus[0].price,
    },
    spuExtraDto: pictures,
    spuBarcodes: skus.map(({ colorId, sizeId, barcode }) => ({ colorId, sizeId, barcode })),
  };
});

/**
 * Gives only the fields that save lays over the new record: a billId, a barcode or a reason. The
 * reason alone decides whether the task has failed.
 */
function read(
  { docId, link, isLabel }: Fields<'docId' | 'link' | 'isLabel'>,
  session: Session,
): Partial<Rec<'ocrTicket'>> {
  // A form can send the flag as text, and '0' is true in a condition, so it is made a number
  // first.
  if (Number(isLabel)) {
    const { barcode } = codesOnPicture(docId);
    const [first] = barcode ? labelled(barcode, session) : [];
    // The supplier's goods are tried first and the shop's own only when he has none. Without a
    // barcode neither is looked up.
    const isKnown = first || (barcode && ownLabelled({ barcode }, session));
    return isKnown ? { barcode } : { reason: '吊牌上没有识别到货品' };
  }
  // A link goes before the picture when a form has both.
  const [bill, another] = link
    ? billsBehind([String(link)], session)
    : billsOnPicture(docId, session);
  // Two bills that fit are not chosen between, because the wrong one would be taken into stock.
  if (another) return { reason: SAME_NUMBER };
  if (bill) return { billId: bill.id };
  // Another photograph is asked for only if the reader can be reached or the picture had codes;
  // otherwise the answer tells why the reader can't be reached.
  const isReadable = reaches('reader', session) || codesOnPicture(docId).codes?.length;
  return { reason: isReadable ? '图片中没有识别到货品，请重新拍摄' : whyUnreached('reader') };
}

/** Reads a photograph; whoever sent it hears when that is done. */
const save = once((form, session) => {
  const { docId = '', link = '', isLabel } = form;
  if (!docId && !link) refuse('请上传图片');
  const found = read(form, session);
  // Finding nothing is no refusal: the task is stored as failed, so it is on the list and its
  // sender gets a message too.
  const state = found.reason ? PHOTO.failed : PHOTO.read;
  const kind = Number(isLabel) ? 'label' : 'ticket';
  const type = link ? 2 : 1;
  const task = insert('ocrTicket', { docId, link, kind, type, state, ...found }, session);
  const what = kind === 'label' ? '吊牌' : '小票';
  const message = {
    userId: session.userId,
    readFlag: 0,
    tagOne: kind === 'label' ? 'AILabel' : 'AITicket',
    title: found.reason ? `${what}识别失败` : `${what}识别完成`,
    content: found.reason ?? `${what}已识别，可以入库了`,
    body: { state: found.reason ? TaskState.failed : TaskState.finished },
  };
  insert('message', message, session);
  return { val: task.id, state, reason: say(found.reason) };
});

const rightFor = (isLabel: boolean) => (isLabel ? goods.add : purchase.storage);

const readRight: Right = ({ isLabel }) => rightFor(Boolean(Number(isLabel)));

/** Who may have it read may also take it off the list. */
const removeRight: Right = (form, session) => {
  // Goes by the kind that is stored and not by what the form says. An id that isn't found counts
  // as a ticket, and so does a form without ids.
  const tasks = idsIn(form).map((id) => find('ocrTicket', id, session));
  return tasks.length ? tasks.map((task) => rightFor(task?.kind === 'label')) : rightFor(false);
};

export default {
  'vx-rofa-ocrTicket-save': allow(readRight, save),
  'vx-rofa-ocrTicket-list': list('ocrTicket', {
    ofShop: true,
    where: (_form, { shopId }) => ({ shopId }),
    orderBy: 'id desc',
    // The reason is stored as it was written and goes through say on its way out, as in the answer
    // of save.
    each: (task) => ({ ...task, reason: say(task.reason) }),
  }),
  'vx-rofa-ocrTicket-delete': allow(removeRight, flag('ocrTicket', -1)),
  'vx-rofa-ocrTicket-labelExistSpu': ({ id }, session) => ({
    tenantSpuId: ownLabelled(get('ocrTicket', id, session), session)?.id ?? 0,
  }),
  'vx-dres-getPreviewSpu': allow(goods.add, showLabel),
} satisfies Handlers;
