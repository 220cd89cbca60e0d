/*
 * Makes styles in batches and answers whether codes and barcodes are taken. A batch is checked as
 * a whole before its first style is saved; each style is then saved by itself, and stock that has
 * to wait is collected on the way. Only after the last style is that stock put on bills, so that
 * styles of the same supplier can share one. Codes are compared trimmed and in small letters,
 * barcodes only trimmed.
 */
import { Features } from '../../../src/core/rights/Features';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow } from '../../core/people/rights';
import { refuse, type Session } from '../../core/people/session';
import { once } from '../../core/records/once';
import { barcodeCarriers } from '../barcodeCarriers';
import { chainGoods } from '../chainGoods';
import { saveStyle } from '../saveStyle';
import { type StyleStock, stockKeeper } from '../stockKeeper';
import { allStyles } from '../styleFilter';
import type { StyleForm } from '../styleForm';
import { checkSkus } from '../styleSkus';

const MOST_STYLES = 500;

const text = (given: unknown) => String(given ?? '').trim();

/** Whose stock isn't there yet waits for the bills of the suppliers: one for each of them. */
function awaitAll(awaited: StyleStock[], hashKey: string, session: Session) {
  // Styles without a supplier fall under 0 and so share a bill as well.
  const supplierOf = ({ style }: StyleStock) => Number(style.suppId) || 0;
  for (const suppId of new Set(awaited.map(supplierOf))) {
    const some = awaited.filter((one) => supplierOf(one) === suppId);
    // The supplier is part of the key, so the bills of one batch don't pass for repeats of each
    // other.
    stockKeeper.awaitBill(some, `${hashKey} ${suppId}`, session);
  }
}

/** Makes many styles, or none if one of them can't be. */
const createBatch: HandlerOf<'vx-dres-spu-createBatch'> = (
  { spus = [], directInv, isPublic, spuGroup, hashKey },
  session,
) => {
  const forms: StyleForm[] = spus;
  if (!forms.length) refuse('请先添加货品');
  if (forms.length > MOST_STYLES) refuse(`一次最多新增${MOST_STYLES}款货品`);
  // Where both parts of a form have the same field, that of spuCommonDto wins. All the forms go in
  // together, so that clashes within the batch can be seen too.
  checkSkus(forms.map(({ spuExtraDto, spuCommonDto }) => ({ ...spuExtraDto, ...spuCommonDto })));
  const awaited: StyleStock[] = [];
  const ids = forms.map((form, index) => {
    // A group of 0 or none is left out. The group is passed on only if isPublic was given;
    // otherwise each form keeps what it says itself.
    const shared = { isPublic, ...(Number(spuGroup) && { spuGroups: spuGroup }) };
    // The index makes a key for each style: a batch with key K saves its styles under "K 0", "K 1"
    // and so on.
    const own = { ...form, directInv, hashKey: `${hashKey} ${index}` };
    const spuExtraDto = { ...form.spuExtraDto, ...(isPublic !== undefined && shared) };
    return saveStyle({ ...own, spuExtraDto }, session, (one) => awaited.push(one)).val;
  });
  awaitAll(awaited, hashKey, session);
  return { ids: ids.join() };
};

const withCode = (code: unknown, session: Session) => {
  const wanted = text(code).toLowerCase();
  // A blank code finds nothing, even if there are styles without a code. Styles with a flag below
  // 0 don't count.
  return [...allStyles(session).values()].find(
    (style) => wanted && style.flag >= 0 && text(style.code).toLowerCase() === wanted,
  );
};

const takenCodes: HandlerOf<'vx-dres-spu-checkUqInBatch'> = ({ list = [] }, session) => {
  // Collected once for the whole list, by the same rule as in withCode: a code is free again when
  // its style has a flag below 0.
  const known = new Set(
    [...allStyles(session).values()].flatMap(({ flag, code }) =>
      flag >= 0 ? text(code).toLowerCase() : [],
    ),
  );
  // The answer is keyed by the token as it was sent, blanks and capitals included, so the caller
  // finds it again. A token sent twice gives one entry.
  return Object.fromEntries(
    list.map(({ checkToken }) => [
      checkToken,
      { flag: known.has(text(checkToken).toLowerCase()) ? 1 : 0 },
    ]),
  );
};

const barcodesOf = (list: Fields<'barcode'>[] | undefined) =>
  (list ?? []).map(({ barcode }) => text(barcode));

export default {
  'vx-dres-spu-createBatch': allow(Features.goods.add, once(createBatch)),
  'vx-dres-spu-getBeanByCode': ({ code }, session) => {
    const style = withCode(code, session);
    if (!style) return {};
    // suppSpuId and the other fields come from the stored style, so the code is returned as it was
    // saved and not as it was typed.
    const { id, name, suppSpuId } = style;
    const isChain = chainGoods(session)(style);
    return { id, spuCommonDto: { code: style.code, name, suppSpuId }, isChain };
  },
  'vx-dres-spu-checkUqInBatch': takenCodes,
  'vx-dres-barcode-checkUq': ({ barcode }, session) => ({
    flag: barcodeCarriers([text(barcode)], session).size,
  }),
  'vx-dres-barcode-checkRepeatBatch': ({ list }, session) => {
    const wanted = barcodesOf(list);
    const taken = barcodeCarriers(wanted, session);
    // One row for each barcode asked for, in the same order and with repeats, so rows can be
    // matched by position.
    return { rows: wanted.map((barcode) => ({ barcode, flag: taken.has(barcode) ? 1 : 0 })) };
  },
} satisfies Handlers;
