/*
 * Works out the figures of the home screen and keeps each person's shortcuts. `spanOf` turns the
 * form into days and a shop, and `bound` puts these in the order of the placeholders that the bill
 * queries share. `figures` runs the queries first and applies the rights to money last, while it
 * puts the answer together.
 */
import { Features } from '../../src/core/Features';
import { Generals } from '../../src/core/Generals';
import { birthdaysBetween } from '../birthdays';
import { row, rows, value } from '../db';
import { count, dateText, insert, records, update } from '../record';
import { allow, everybody, may, maySee } from '../rights';
import type { Form, Handler, Session } from '../session';

interface Span {
  from: string;
  to: string;
  /** 0 for all shops of the unit. */
  shopId: number;
}

/** The days and the shop that the figures are about: the own one for who may see no other. */
function spanOf(form: Form, session: Session): Span {
  // The first day may come under three names and is today if none is given. Without a last day the
  // span is that single day.
  const from = form.proDateGte ?? form.startDate ?? form.start ?? dateText();
  const to = form.proDateLte ?? form.endDate ?? form.end ?? from;
  const seesOthers = may(Features.diary.mutilShop, session);
  // Without the right to other shops the form's `shopId` is ignored. With it, a missing one means
  // the own shop, while 0, a negative number or no number ends up as 0, all shops.
  const shopId = Number((seesOthers ? form.shopId : undefined) ?? session.shopId);
  return {
    from: String(from).slice(0, 10),
    to: String(to).slice(0, 10),
    shopId: Math.max(0, shopId || 0),
  };
}

/**
 * SQLite refuses the query if `rec_of_bills` is missing or can't serve it, so the index and these
 * conditions have to change together. `? = 0 OR shopId = ?` takes the shop twice.
 */
const BILLS = `FROM rec INDEXED BY rec_of_bills WHERE kind = ? AND flag = 1 AND unitId = ? AND (? = 0 OR shopId = ?)
  AND json_extract(data, '$.proDate') BETWEEN ? AND ?`;
/**
 * The columns are qualified because the query by class joins `rec`, which has columns of the same
 * names.
 */
const LINES = `FROM line WHERE line.kind = ? AND line.flag = 1 AND line.unitId = ?
  AND (? = 0 OR line.shopId = ?) AND line.proDate BETWEEN ? AND ?`;

/**
 * The order must match the placeholders in `BILLS` and `LINES`.
 */
const bound = (kind: string, { from, to, shopId }: Span, { unitId }: Session) =>
  [kind, unitId, shopId, shopId, from, to] as const;

const MAX_BIRTH_DAYS = 7;

/** Customers whose birthday is today or in the next days. */
function nearBirthdays(session: Session) {
  // On 1 May the last day is 8 May.
  const last = dateText(new Date(Date.now() + MAX_BIRTH_DAYS * 86_400_000));
  return birthdaysBetween(dateText(), last, session).filter(({ flag }) => flag === 1).length;
}

/** What the home screen covers up for lack of a right isn't in the answer either. */
const NO_SALES_MONEY = { salesMoney: 0, maxSalesMoney: 0, totalMoney: 0 };
/**
 * Zeros take the place of the figures, so the answer keeps its fields.
 */
const NO_PURCHASES = { purBillNum: 0, purNum: 0, purMoney: 0 };

/** The figures of the home screen for some days, worked out from the bills. */
const figures: Handler = (form, session) => {
  const span = spanOf(form, session);
  // `sold` is asked without a kind, hence the `slice(1)` that drops the first parameter.
  const sales = row<Form>(
    `SELECT count(*) salesBillNum, max(num) maxSalesNum, max(money) maxSalesMoney,
       sum(num) salesNum, round(sum(money), 2) salesMoney
     FROM sold WHERE unitId = ? AND (? = 0 OR shopId = ?) AND proDate BETWEEN ? AND ?`,
    ...bound('sale', span, session).slice(1),
  );
  const bought = row<Form>(
    `SELECT count(*) purBillNum, sum(json_extract(data, '$.totalNum')) purNum,
       round(sum(json_extract(data, '$.totalMoney')), 2) purMoney ${BILLS}`,
    ...bound('purchase', span, session),
  );
  // The joins are put in by replacing the text 'FROM line', so `LINES` must go on beginning with
  // exactly these words. Classes whose sales come to 0 or less are left out.
  const classes = rows(
    `SELECT class.id classId, json_extract(class.data, '$.name') name,
       sum(line.num) salesNum, round(sum(line.money), 2) salesMoney
     ${LINES.replace(
       'FROM line',
       `FROM line
       JOIN rec style ON style.id = line.tenantSpuId
       JOIN rec class ON class.id = json_extract(style.data, '$.classId')`,
     )}
     GROUP BY class.id HAVING salesMoney > 0 ORDER BY salesMoney DESC`,
    ...bound('sale', span, session),
  );
  // This is the stock of the present, whatever days were asked, valued at today's `purPrice`: 10
  // pieces at 25.5 count as 255.
  const stock = row<{ num: number; money: number }>(
    `SELECT sum(total.num) num, round(sum(total.num * json_extract(rec.data, '$.purPrice')), 2) money
     FROM total JOIN rec ON rec.id = total.b AND rec.flag = 1
     WHERE what = 'stock' AND rec.unitId = ? AND (? = 0 OR a = ?)`,
    session.unitId,
    span.shopId,
    span.shopId,
  );
  // In contrast to the stock itself, its change does keep to the span.
  const change = value(
    `SELECT sum(flow.num) FROM flow JOIN rec ON rec.id = flow.b
     WHERE what = 'stock' AND rec.unitId = ? AND (? = 0 OR a = ?) AND proDate BETWEEN ? AND ?`,
    session.unitId,
    span.shopId,
    span.shopId,
    span.from,
    span.to,
  );
  const seesSales = may(Features.homePage.saleSum, session);
  // SQL sums and maxima over no rows are null; they become 0 here.
  const numbers = (found: Form = {}) =>
    Object.fromEntries(Object.entries(found).map(([name, number]) => [name, number ?? 0]));
  // Order matters in the spreads: the zeros come after the real figures and overwrite them.
  // `purMoney` needs both the right to the purchase sum and the right to purchase prices; with the
  // first alone, the purchases' count and pieces remain.
  return {
    salesDiary: {
      ...numbers(sales),
      totalMoney: sales?.salesMoney ?? 0,
      ...(!seesSales && NO_SALES_MONEY),
    },
    clssDiarys: seesSales ? classes : [],
    userCustSumDiary: {
      addNum: count(
        'sc_user_cust',
        { flag: 1, createdDateGte: span.from, createdDateLte: span.to },
        session,
      ),
      sumNum: count('sc_user_cust', { flag: 1 }, session),
      recentBirthNum: nearBirthdays(session),
    },
    invDiary: {
      stockNum: stock?.num ?? 0,
      stockMoney: maySee(Generals.purprice, session) ? (stock?.money ?? 0) : 0,
      addNum: change ?? 0,
      ...(may(Features.homePage.purchaseSum, session) ? numbers(bought) : NO_PURCHASES),
      ...(!maySee(Generals.purprice, session) && { purMoney: 0 }),
    },
  };
};

/**
 * Undefined until the person has saved a choice.
 */
const ownShortcuts = (session: Session) =>
  records('shortcut', { userId: session.userId }, session)[0];

/** What a new member of staff finds on the home screen, until it chooses itself. */
const FIRST_SHORTCUTS = [1, 2, 7, 15, 3, 4, 8];

export default {
  'vx-rofa-index-diary': figures,

  'vx-config-func-shortcut-findByOwnerShortcuts': (_form, session) => ({
    rows: (ownShortcuts(session)?.ids ?? FIRST_SHORTCUTS).map((id: number, index: number) => ({
      shortcutId: id,
      showOrder: index + 1,
    })),
  }),
  'vx-config-func-shortcut-updateOwnerShortcut': allow(everybody, ({ shortcutIds }, session) => {
    // '3,1' gives [3, 1]. Without the filter an empty text would give [0]. An empty choice is kept
    // as such, since the first shortcuts stand in only when there is no record.
    const ids = String(shortcutIds ?? '')
      .split(',')
      .filter(Boolean)
      .map(Number);
    const known = ownShortcuts(session);
    if (known) update('shortcut', known.id, { ids }, session);
    else insert('shortcut', { userId: session.userId, ids }, session);
    return { val: ids.length };
  }),
} satisfies Record<string, Handler>;
