/*
 * Builds the SQL that sets up a SQLite database: tables, indexes, views, and triggers that keep
 * derived sums in step with the rows beneath them. Small functions take `new` or `old` and return
 * statements for trigger bodies, which `SCHEMA` pastes between BEGIN and END; where a changed row
 * touches sums, the old row is taken off before the new one is added. The statements of
 * `FILL_SUMS` stand in `SCHEMA` behind the tables they read and write, and each fills its table
 * only while that is empty. Expressions such as `RECEIVED` are shared as text, because SQLite uses
 * an index on an expression only for a query that repeats it.
 */
import { RECEIVED_FIELDS } from '../../../src/bill/receivedMoney';

/** What was received for a bill. Only who asks in these very words gets it from the index of bills. */
export const RECEIVED = `round(${RECEIVED_FIELDS.map(
  (field) => `ifnull(json_extract(data, '$.${field}'), 0)`,
).join(' + ')}, 6)`;

/** What paid a bill, in the words of an index as well. */
export const PAID = `round(${['payMoney', 'storedPaid', 'giftPaid', 'grouponPaid', 'prepaid']
  .map((field) => `ifnull(json_extract(data, '$.${field}'), 0)`)
  .join(' + ')}, 6)`;

/** What the account of a customer is worked out from; an index has all of it. */
export const ACCOUNT_FIELDS = [
  'due',
  'payMoney',
  'storedPaid',
  'giftPaid',
  'grouponPaid',
  'prepaid',
  'srcType',
  'verified',
  'favorMoney',
  'otherCost',
  'verifiedBy',
  'backNum',
  'relBillId',
  'depositUsed',
  'doneFlag',
  'rechargeMoney',
  'paidDebt',
  'settledAs',
] as const;

/** What reports add up of the sales of a day. */
const SOLD_SUMS = [
  'money',
  'cost',
  'num',
  'giftNum',
  'backMoney',
  'favorMoney',
  'actMoney',
  'coupMoney',
  'scoreMoney',
  'storedPaid',
  'giftPaid',
  'grouponPaid',
  'discount',
];

/** A row that comes (`new`) adds to the sums of its day, one that goes (`old`) is taken off. */
type Change = 'new' | 'old';
/**
 * Put as text before a count of 1 or before a column, so one statement serves both directions: a
 * row that goes gives `-1` and `-old.num`. What follows the minus is a column name and not its
 * value, so a negative amount simply turns positive (an `old.num` of -2 adds 2) and no `--`, which
 * would begin an SQL comment, can arise.
 */
const SIGN = { new: '', old: '-' };

/**
 * Adds a row of plus or minus one sale, and on the same unit, day, shop and owners the upsert sums
 * it into the row there. With sales of 100 and 50 a day has `billNum` 2 and `money` 150; deleting
 * the second brings in -1 and -50, which leaves 1 and 100. The last DELETE drops a row once its
 * count is 0, so no empty day stays behind. VALUES names no columns: their order must be that of
 * `soldDay`, which takes its sums from `SOLD_SUMS` too. The closing semicolon lets two of these
 * texts follow each other in `sold_changed`.
 */
const countSale = (change: Change) => `INSERT INTO soldDay VALUES(
    ${change}.unitId, ${change}.proDate, ${change}.shopId, ${change}.ownerIds, ${SIGN[change]}1,
    ${SOLD_SUMS.map((name) => `${SIGN[change]}${change}.${name}`).join()})
  ON CONFLICT DO UPDATE SET billNum = billNum + excluded.billNum,
    ${SOLD_SUMS.map((name) => `${name} = round(${name} + excluded.${name}, 6)`).join()};
  DELETE FROM soldDay WHERE billNum = 0 AND unitId = ${change}.unitId AND proDate = ${change}.proDate;`;

// Neither the kind of a record changes nor the shop of a bill.
const countPayment = (change: Change) => `INSERT INTO accountDay
  SELECT ${change}.proDate, shopId, ${change}.a, kind, ${SIGN[change]}1, ${SIGN[change]}${change}.num
    FROM rec WHERE id = ${change}.bill
  ON CONFLICT DO UPDATE SET flowNum = flowNum + excluded.flowNum,
    money = round(money + excluded.money, 6);
  DELETE FROM accountDay WHERE flowNum = 0 AND proDate = ${change}.proDate;`;

/** What comes and goes by bills from before a stock check is noted beside it. */
const noteForCheck = (change: Change) => `INSERT INTO checkMove
  SELECT id, ${change}.b, ${change}.c, ${change}.d, ${change}.bill, ${SIGN[change]}${change}.num
    FROM rec WHERE kind = 'checkPlan' AND shopId = ${change}.a AND id > ${change}.bill
    ORDER BY id DESC LIMIT 1
  ON CONFLICT DO UPDATE SET num = round(num + excluded.num, 6);`;

/** Another mark than before, for whoever remembers what he had worked out for the last one. */
export const MARK = 'abs(random() % 1000000000)';
/**
 * SELECT with a WHERE instead of VALUES, so that a record without a `compId` writes nothing: a
 * missing one is NULL, and NULL > 0 isn't true. `compId` is the primary key, so REPLACE keeps one
 * mark per customer. `account_changed` runs this for the old and the new row: a bill that moves
 * from customer 7 to customer 9 gives both another mark. In `MARK` the remainder is taken before
 * `abs`, as `abs` of the smallest 64-bit integer fails in SQLite; what comes out lies between 0
 * and 999999999.
 */
const markParty = (change: Change) => `INSERT OR REPLACE INTO standingMark
  SELECT json_extract(${change}.data, '$.compId'), ${MARK}
  WHERE json_extract(${change}.data, '$.compId') > 0;`;

/** Notes of what a sale has brought by now leave what its customer owes as it is. */
const NOTES = ['settledAs', 'terms.couponsBack', 'terms.vouchersBackOn'];
/**
 * Three values that `account_changed` compares as a row, old against new; one that differs is
 * enough for another mark. The data is compared without the paths in `NOTES`, so a change to
 * `settledAs` from one text to another goes unnoticed there. The second value brings back the one
 * step that counts: from '?' to anything else it goes from 1 to 0. It needs IS, not `=`: without a
 * `settledAs`, `=` would give NULL, and a row that differs only there would compare as NULL, which
 * doesn't fire the trigger. `json_remove` passes over paths that the data lacks.
 */
const inAccount = (change: Change) => `${change}.flag,
      json_extract(${change}.data, '$.settledAs') IS '?',
      json_remove(${change}.data, ${NOTES.map((field) => `'$.${field}'`).join()})`;

/** Gifts alone, such as cash back, are no matter of it. */
const isInAccount = (change: Change) => `(${change}.kind IN ('sale', 'order')
    OR ${change}.kind = 'recharge' AND json_extract(${change}.data, '$.payMoney') <> 0)`;

/**
 * Sums that are kept: what came and went changes them. A ten-thousandth is as much as they hold exactly beside the
 * largest amount that anybody can enter, so that it leaves nothing behind when it goes.
 */
export const KEPT = 4;

/** Works the kept sums out where there are none yet. */
export const FILL_SUMS = {
  standingMark: `INSERT INTO standingMark SELECT json_extract(data, '$.compId'), ${MARK} FROM rec
    WHERE kind = 'sale' AND json_extract(data, '$.compId') > 0
    AND NOT EXISTS (SELECT 1 FROM standingMark) GROUP BY 1`,
  total: `INSERT INTO total SELECT what, a, b, c, d, round(sum(num), ${KEPT}) FROM flow
    WHERE NOT EXISTS (SELECT 1 FROM total) GROUP BY what, a, b, c, d`,
  styleStock: `INSERT INTO styleStock SELECT a, b, round(sum(num), ${KEPT}) FROM total
    WHERE what = 'stock' AND NOT EXISTS (SELECT 1 FROM styleStock) GROUP BY a, b`,
  accountDay: `INSERT INTO accountDay SELECT proDate, shopId, a, kind, count(*), round(sum(num), 6)
    FROM flow JOIN rec ON rec.id = flow.bill
    WHERE what = 'account' AND NOT EXISTS (SELECT 1 FROM accountDay)
    GROUP BY proDate, shopId, a, kind`,
  soldDay: `INSERT INTO soldDay SELECT unitId, proDate, shopId, ownerIds, count(*),
    ${SOLD_SUMS.map((name) => `round(sum(${name}), 6)`).join()} FROM sold
    WHERE NOT EXISTS (SELECT 1 FROM soldDay) GROUP BY unitId, proDate, shopId, ownerIds`,
};

/** Each opening brings a file up to it. */
export const SCHEMA = `
  CREATE TABLE IF NOT EXISTS rec(
    id INTEGER PRIMARY KEY,
    kind TEXT NOT NULL,
    unitId INTEGER NOT NULL,
    shopId INTEGER NOT NULL,
    flag INTEGER NOT NULL,
    rev INTEGER NOT NULL,
    data TEXT NOT NULL
  );
  CREATE INDEX IF NOT EXISTS rec_by_kind ON rec(kind, unitId, flag);
  CREATE INDEX IF NOT EXISTS rec_by_rev ON rec(kind, rev);
  DROP INDEX IF EXISTS rec_by_style;
  CREATE INDEX IF NOT EXISTS rec_of_style ON rec(kind, json_extract(data, '$.tenantSpuId'))
    WHERE json_extract(data, '$.tenantSpuId') IS NOT NULL;
  CREATE INDEX IF NOT EXISTS rec_by_barcode ON rec(json_extract(data, '$.barcode'))
    WHERE kind = 'dres_style_detail';
  DROP INDEX IF EXISTS rec_by_code;
  DROP INDEX IF EXISTS rec_by_date;
  DROP INDEX IF EXISTS rec_bills;
  DROP INDEX IF EXISTS rec_of_bills;
  DROP INDEX IF EXISTS rec_bill_heads;
  -- Lists of bills, their sums and the figures of the day are read from this alone.
  CREATE INDEX IF NOT EXISTS rec_heads ON rec(kind, unitId,
    json_extract(data, '$.proDate'), json_extract(data, '$.billNo'), shopId, flag,
    json_extract(data, '$.compId'), json_extract(data, '$.srcType'),
    json_extract(data, '$.totalMoney'), json_extract(data, '$.totalNum'),
    json_extract(data, '$.payMoney'), json_extract(data, '$.salesNum'),
    json_extract(data, '$.backNum'), json_extract(data, '$.score'),
    json_extract(data, '$.verified'), json_extract(data, '$.rem'), ${RECEIVED},
    json_extract(data, '$.due'), json_extract(data, '$.verifiedBy'))
    WHERE json_extract(data, '$.proDate') IS NOT NULL;
  CREATE INDEX IF NOT EXISTS rec_by_key ON rec(json_extract(data, '$.hashKey'))
    WHERE json_extract(data, '$.hashKey') IS NOT NULL;
  CREATE INDEX IF NOT EXISTS rec_by_first_key ON rec(json_extract(data, '$.firstKey'))
    WHERE json_extract(data, '$.firstKey') IS NOT NULL;
  CREATE INDEX IF NOT EXISTS rec_by_origin ON rec(json_extract(data, '$.relBillId'))
    WHERE json_extract(data, '$.relBillId') IS NOT NULL;
  -- Rewards by the recharge with which they came.
  CREATE INDEX IF NOT EXISTS rec_of_reward ON rec(json_extract(data, '$.rechargeId'))
    WHERE json_extract(data, '$.rechargeId') IS NOT NULL;
  CREATE INDEX IF NOT EXISTS rec_by_giver ON rec(json_extract(data, '$.givenBillId'))
    WHERE json_extract(data, '$.givenBillId') IS NOT NULL;
  CREATE INDEX IF NOT EXISTS rec_by_user ON rec(json_extract(data, '$.usedBillId'))
    WHERE json_extract(data, '$.usedBillId') IS NOT NULL;
  CREATE INDEX IF NOT EXISTS rec_by_verifier ON rec(json_extract(data, '$.verifiedBy'))
    WHERE json_extract(data, '$.verifiedBy') IS NOT NULL;
  -- The bills of one customer or supplier, which are few.
  CREATE INDEX IF NOT EXISTS rec_by_party ON rec(kind, json_extract(data, '$.compId'))
    WHERE json_extract(data, '$.compId') IS NOT NULL;
  DROP INDEX IF EXISTS rec_of_standing;
  -- What a customer owes and holds is worked out from all his bills, and read from this alone.
  CREATE INDEX IF NOT EXISTS rec_of_account ON rec(json_extract(data, '$.compId'), flag, kind,
    unitId, shopId, ${ACCOUNT_FIELDS.map((field) => `json_extract(data, '$.${field}')`).join()})
    WHERE json_extract(data, '$.compId') > 0;
  -- Bills of which an online payment failed are fewer still.
  CREATE INDEX IF NOT EXISTS rec_unpaid ON rec(kind, unitId) WHERE instr(data, '"payFlag":-1') > 0;
  -- So are those whose online payment is awaited, or was given up.
  CREATE INDEX IF NOT EXISTS rec_awaited ON rec(kind, unitId) WHERE instr(data, '"payFlag":0') > 0;
  -- Sales of which nothing was paid yet.
  CREATE INDEX IF NOT EXISTS rec_unsold ON rec(unitId)
    WHERE kind = 'sale' AND json_extract(data, '$.settledAs') = '?';
  -- Sales whose customers took some of their goods along.
  CREATE INDEX IF NOT EXISTS rec_handed_out ON rec(unitId)
    WHERE json_extract(data, '$.handedOut') IS NOT NULL;
  -- Returned goods that brought their buyers vouchers back.
  CREATE INDEX IF NOT EXISTS rec_of_vouchers ON rec(unitId)
    WHERE json_extract(data, '$.vouchersBack') > 0;
  -- Who celebrates on a day of the year, and who does so by the moon.
  CREATE INDEX IF NOT EXISTS rec_by_birthday
    ON rec(unitId, substr(json_extract(data, '$.birthday'), 6, 5)) WHERE kind = 'sc_user_cust';
  CREATE INDEX IF NOT EXISTS rec_by_moon ON rec(unitId)
    WHERE kind = 'sc_user_cust' AND json_extract(data, '$.birthMd') <> '';
  -- Home counts the new customers after every sale.
  CREATE INDEX IF NOT EXISTS rec_by_entry
    ON rec(unitId, json_extract(data, '$.createdDate'), shopId, flag) WHERE kind = 'sc_user_cust';
  CREATE INDEX IF NOT EXISTS rec_by_customer ON rec(kind, json_extract(data, '$.custId'))
    WHERE json_extract(data, '$.custId') IS NOT NULL;
  CREATE INDEX IF NOT EXISTS rec_by_coupon
    ON rec(json_extract(data, '$.coupId'), json_extract(data, '$.custId'), flag)
    WHERE json_extract(data, '$.coupId') IS NOT NULL;
  -- What became of thousands of coupons is counted from this alone.
  CREATE INDEX IF NOT EXISTS rec_of_coupons ON rec(unitId,
    json_extract(data, '$.coupId'), json_extract(data, '$.custId'), flag,
    json_extract(data, '$.expiresDate'), json_extract(data, '$.usedMoney'))
    WHERE kind = 'custCoupon';
  CREATE INDEX IF NOT EXISTS rec_of_messages ON rec(unitId,
    json_extract(data, '$.userId'), json_extract(data, '$.readFlag'),
    json_extract(data, '$.tagOne'), flag)
    WHERE kind = 'message';

  -- Which fields the records of a kind have: only these filter a list.
  CREATE TABLE IF NOT EXISTS field(kind TEXT, name TEXT, PRIMARY KEY(kind, name)) WITHOUT ROWID;

  CREATE TABLE IF NOT EXISTS line(
    id INTEGER PRIMARY KEY,
    bill INTEGER NOT NULL,
    kind TEXT NOT NULL,
    unitId INTEGER NOT NULL,
    shopId INTEGER NOT NULL,
    flag INTEGER NOT NULL,
    proDate TEXT NOT NULL,
    compId INTEGER NOT NULL,
    ownerId INTEGER NOT NULL,
    tenantSpuId INTEGER NOT NULL,
    colorId INTEGER NOT NULL,
    sizeId INTEGER NOT NULL,
    typeId INTEGER NOT NULL,
    num REAL NOT NULL,
    price REAL NOT NULL,
    realPrice REAL NOT NULL,
    money REAL NOT NULL,
    -- What the pieces cost the shop when they were sold.
    cost REAL NOT NULL,
    -- The line of the former bill that is returned or delivered with this one.
    relId INTEGER NOT NULL,
    data TEXT NOT NULL
  );
  CREATE INDEX IF NOT EXISTS line_by_origin ON line(relId) WHERE relId > 0;
  CREATE INDEX IF NOT EXISTS line_by_bill ON line(bill);
  CREATE INDEX IF NOT EXISTS line_by_date ON line(kind, proDate);
  CREATE INDEX IF NOT EXISTS line_by_style ON line(tenantSpuId, kind);
  CREATE INDEX IF NOT EXISTS line_by_party ON line(compId, kind);
  -- Few lines have one.
  CREATE INDEX IF NOT EXISTS line_by_remark ON line(kind, json_extract(data, '$.rem'), bill)
    WHERE json_extract(data, '$.rem') <> '';

  CREATE TABLE IF NOT EXISTS flow(
    id INTEGER PRIMARY KEY,
    bill INTEGER NOT NULL,
    what TEXT NOT NULL,
    a INTEGER NOT NULL,
    b INTEGER NOT NULL,
    c INTEGER NOT NULL,
    d INTEGER NOT NULL,
    num REAL NOT NULL,
    proDate TEXT NOT NULL
  );
  CREATE INDEX IF NOT EXISTS flow_by_bill ON flow(bill);
  CREATE INDEX IF NOT EXISTS flow_by_what ON flow(what, a, b, proDate);
  -- The records of an account are read from this alone.
  CREATE INDEX IF NOT EXISTS flow_of_account ON flow(a, proDate, bill, num) WHERE what = 'account';
  -- The stock of an earlier day is today's without what came and went since.
  CREATE INDEX IF NOT EXISTS flow_by_day ON flow(what, proDate, a, b, num);

  -- What came onto an account on a day, and left it, by the kind of bills.
  CREATE TABLE IF NOT EXISTS accountDay(
    proDate TEXT NOT NULL,
    shopId INTEGER NOT NULL,
    accountId INTEGER NOT NULL,
    kind TEXT NOT NULL,
    flowNum INTEGER NOT NULL,
    money REAL NOT NULL,
    PRIMARY KEY(proDate, shopId, accountId, kind)
  ) WITHOUT ROWID;
  CREATE TRIGGER IF NOT EXISTS payment_added AFTER INSERT ON flow WHEN new.what = 'account'
    BEGIN ${countPayment('new')} END;
  CREATE TRIGGER IF NOT EXISTS payment_removed AFTER DELETE ON flow WHEN old.what = 'account'
    BEGIN ${countPayment('old')} END;
  CREATE TRIGGER IF NOT EXISTS payment_changed AFTER UPDATE ON flow WHEN old.what = 'account'
    BEGIN ${countPayment('old')} ${countPayment('new')} END;

  -- What each sale counts for in reports, and what each of its lines does. Both lie in the order of
  -- their days, so that a month is read in one go.
  CREATE TABLE IF NOT EXISTS sold(
    unitId INTEGER NOT NULL,
    proDate TEXT NOT NULL,
    bill INTEGER NOT NULL,
    shopId INTEGER NOT NULL,
    hour INTEGER NOT NULL,
    compId INTEGER NOT NULL,
    ownerIds TEXT NOT NULL,
    money REAL NOT NULL,
    cost REAL NOT NULL,
    num REAL NOT NULL,
    -- Of these pieces: given away, and brought back with their money.
    giftNum REAL NOT NULL,
    backNum REAL NOT NULL,
    backMoney REAL NOT NULL,
    -- What was taken off, and what was paid otherwise than with money.
    favorMoney REAL NOT NULL,
    actMoney REAL NOT NULL,
    coupMoney REAL NOT NULL,
    scoreMoney REAL NOT NULL,
    storedPaid REAL NOT NULL,
    giftPaid REAL NOT NULL,
    grouponPaid REAL NOT NULL,
    -- List prices less what the goods came to.
    discount REAL NOT NULL,
    -- What was let off of it later, when the customer paid his debt, less what it had let off of others.
    letOff REAL NOT NULL DEFAULT 0,
    PRIMARY KEY(unitId, proDate, bill)
  ) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS sold_by_bill ON sold(bill);
  DROP INDEX IF EXISTS sold_by_party;
  -- What customers bought, and when, is read from this alone.
  CREATE INDEX IF NOT EXISTS sold_of_party ON sold(compId, proDate, num, backNum, money)
    WHERE compId > 0;
  -- The sums of a day's sales, by shop and by who made them: a month has a hundred times as many sales.
  CREATE TABLE IF NOT EXISTS soldDay(
    unitId INTEGER NOT NULL,
    proDate TEXT NOT NULL,
    shopId INTEGER NOT NULL,
    ownerIds TEXT NOT NULL,
    billNum INTEGER NOT NULL,
    ${SOLD_SUMS.map((name) => `${name} REAL NOT NULL`).join()},
    PRIMARY KEY(unitId, proDate, shopId, ownerIds)
  ) WITHOUT ROWID;
  CREATE TRIGGER IF NOT EXISTS sold_added AFTER INSERT ON sold BEGIN ${countSale('new')} END;
  CREATE TRIGGER IF NOT EXISTS sold_removed AFTER DELETE ON sold BEGIN ${countSale('old')} END;
  CREATE TRIGGER IF NOT EXISTS sold_changed AFTER UPDATE ON sold
    BEGIN ${countSale('old')} ${countSale('new')} END;
  CREATE TABLE IF NOT EXISTS soldLine(
    unitId INTEGER NOT NULL,
    proDate TEXT NOT NULL,
    bill INTEGER NOT NULL,
    place INTEGER NOT NULL,
    shopId INTEGER NOT NULL,
    tenantSpuId INTEGER NOT NULL,
    money REAL NOT NULL,
    cost REAL NOT NULL,
    num REAL NOT NULL,
    discount REAL NOT NULL,
    colorId INTEGER NOT NULL DEFAULT 0,
    sizeId INTEGER NOT NULL DEFAULT 0,
    PRIMARY KEY(unitId, proDate, bill, place)
  ) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS soldLine_by_bill ON soldLine(bill);
  -- When goods sold last is read from this alone.
  CREATE INDEX IF NOT EXISTS soldLine_by_style ON soldLine(unitId, tenantSpuId, proDate, shopId, num);

  CREATE TABLE IF NOT EXISTS total(
    what TEXT, a INTEGER, b INTEGER, c INTEGER, d INTEGER, num REAL NOT NULL,
    PRIMARY KEY(what, a, b, c, d)
  ) WITHOUT ROWID;
  DROP INDEX IF EXISTS total_by_style;
  -- What there is of a style, and of every colour and size, is read from this alone.
  CREATE INDEX IF NOT EXISTS total_of_style ON total(what, b, c, d, a, num);
  -- The same for whole styles: what a shop has is told at home after every sale.
  CREATE TABLE IF NOT EXISTS styleStock(
    shopId INTEGER, styleId INTEGER, num REAL NOT NULL, PRIMARY KEY(shopId, styleId)
  ) WITHOUT ROWID;
  DROP TRIGGER IF EXISTS stock_added;
  CREATE TRIGGER IF NOT EXISTS stock_came AFTER INSERT ON flow WHEN new.what = 'stock' BEGIN
    INSERT INTO styleStock VALUES(new.a, new.b, new.num)
    ON CONFLICT DO UPDATE SET num = round(num + new.num, ${KEPT});
  END;
  DROP TRIGGER IF EXISTS stock_removed;
  CREATE TRIGGER IF NOT EXISTS stock_went AFTER DELETE ON flow WHEN old.what = 'stock' BEGIN
    UPDATE styleStock SET num = round(num - old.num, ${KEPT}) WHERE shopId = old.a AND styleId = old.b;
  END;
  -- What goods were before they were stopped, deleted or taken up again: a day that is over keeps its stock.
  CREATE TABLE IF NOT EXISTS formerState(id INTEGER PRIMARY KEY, styleId INTEGER, day TEXT, flag INTEGER);
  CREATE INDEX IF NOT EXISTS formerState_by_day ON formerState(day);
  CREATE TRIGGER IF NOT EXISTS style_switched AFTER UPDATE OF flag ON rec
    WHEN new.kind = 'dres_style' AND old.flag <> new.flag BEGIN
    INSERT INTO formerState(styleId, day, flag)
    VALUES(new.id, substr(json_extract(new.data, '$.updatedDate'), 1, 10), old.flag);
  END;
  -- What a customer owes changes with his bills and his purse, and each time his mark does.
  CREATE TABLE IF NOT EXISTS standingMark(compId INTEGER PRIMARY KEY, mark INTEGER NOT NULL);
  DROP TRIGGER IF EXISTS bill_came;
  CREATE TRIGGER IF NOT EXISTS account_grew AFTER INSERT ON rec WHEN ${isInAccount('new')}
    BEGIN ${markParty('new')} END;
  DROP TRIGGER IF EXISTS bill_changed;
  CREATE TRIGGER IF NOT EXISTS account_changed AFTER UPDATE ON rec
    WHEN (${isInAccount('old')} OR ${isInAccount('new')})
      AND (${inAccount('old')}) <> (${inAccount('new')})
    BEGIN ${markParty('old')} ${markParty('new')} END;
  CREATE TRIGGER IF NOT EXISTS purse_filled AFTER INSERT ON flow WHEN new.what IN ('balance', 'stored')
    BEGIN INSERT OR REPLACE INTO standingMark VALUES(new.a, ${MARK}); END;
  CREATE TRIGGER IF NOT EXISTS purse_emptied AFTER DELETE ON flow WHEN old.what IN ('balance', 'stored')
    BEGIN INSERT OR REPLACE INTO standingMark VALUES(old.a, ${MARK}); END;
  DROP TRIGGER IF EXISTS flow_added;
  CREATE TRIGGER IF NOT EXISTS flow_came AFTER INSERT ON flow BEGIN
    INSERT INTO total VALUES(new.what, new.a, new.b, new.c, new.d, new.num)
    ON CONFLICT DO UPDATE SET num = round(num + new.num, ${KEPT});
  END;
  DROP TRIGGER IF EXISTS flow_removed;
  CREATE TRIGGER IF NOT EXISTS flow_went AFTER DELETE ON flow BEGIN
    UPDATE total SET num = round(num - old.num, ${KEPT})
    WHERE what = old.what AND a = old.a AND b = old.b AND c = old.c AND d = old.d;
  END;
  ${Object.values(FILL_SUMS).join(';\n  ')};

  -- The pieces that shops have, and what each bill did to them, with names for the ledger's columns.
  CREATE VIEW IF NOT EXISTS stock AS
    SELECT a shopId, b tenantSpuId, c colorId, d sizeId, num FROM total WHERE what = 'stock';
  CREATE VIEW IF NOT EXISTS seasonalStock AS
    SELECT a shopId, b tenantSpuId, c colorId, d sizeId, num FROM total WHERE what = 'seasonal';
  CREATE VIEW IF NOT EXISTS stockMove AS
    SELECT id, bill, proDate, a shopId, b tenantSpuId, c colorId, d sizeId, num
    FROM flow WHERE what = 'stock';
  -- The same for questions about days: by itself the database would go through shop after shop.
  CREATE VIEW IF NOT EXISTS stockMoveByDay AS
    SELECT id, bill, proDate, a shopId, b tenantSpuId, c colorId, d sizeId, num
    FROM flow INDEXED BY flow_by_day WHERE what = 'stock';
  -- Pieces that came back on a bill which names no sale, from the line that sold them to the one that took them.
  CREATE VIEW IF NOT EXISTS returnedPiece AS
    SELECT bill, a soldLine, b backLine, num FROM flow WHERE what = 'returned';
  -- What a bill has paid (repaid) or let off (letOff) of a sale that was owed.
  CREATE VIEW IF NOT EXISTS debtMark AS
    SELECT bill, proDate, what, a sale, num FROM flow WHERE what IN ('repaid', 'letOff');
  CREATE VIEW IF NOT EXISTS accountMove AS
    SELECT id, bill, proDate, a accountId, num FROM flow WHERE what = 'account';

  -- What was counted in stock checks beside what the shop had then; a size can be on several bills.
  CREATE TABLE IF NOT EXISTS checkLine(
    plan INTEGER NOT NULL,
    tenantSpuId INTEGER NOT NULL,
    colorId INTEGER NOT NULL,
    sizeId INTEGER NOT NULL,
    bill INTEGER NOT NULL,
    place INTEGER NOT NULL,
    num REAL NOT NULL,
    stockNum REAL NOT NULL,
    rem TEXT NOT NULL,
    -- The stock was corrected by hand since.
    isSettled INTEGER NOT NULL DEFAULT 0,
    countedAt INTEGER NOT NULL DEFAULT 0,
    -- Who has corrected it.
    settledBy INTEGER NOT NULL DEFAULT 0,
    PRIMARY KEY(plan, tenantSpuId, colorId, sizeId, bill)
  ) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS checkLine_by_bill ON checkLine(bill, place);
  -- The goods that a plan began with, where it isn't for all or for whatever is at hand.
  CREATE TABLE IF NOT EXISTS checkScope(
    plan INTEGER NOT NULL, tenantSpuId INTEGER NOT NULL, PRIMARY KEY(plan, tenantSpuId)
  ) WITHOUT ROWID;
  -- What bills from before a plan did to its shop's stock from then on. Of several plans the newest one has it.
  CREATE TABLE IF NOT EXISTS checkMove(
    plan INTEGER NOT NULL,
    tenantSpuId INTEGER NOT NULL,
    colorId INTEGER NOT NULL,
    sizeId INTEGER NOT NULL,
    bill INTEGER NOT NULL,
    num REAL NOT NULL,
    PRIMARY KEY(plan, tenantSpuId, colorId, sizeId, bill)
  ) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS rec_of_plans ON rec(shopId) WHERE kind = 'checkPlan';
  CREATE TRIGGER IF NOT EXISTS check_added AFTER INSERT ON flow WHEN new.what = 'stock'
    BEGIN ${noteForCheck('new')} END;
  CREATE TRIGGER IF NOT EXISTS check_removed AFTER DELETE ON flow WHEN old.what = 'stock'
    BEGIN ${noteForCheck('old')} END;
  -- What came out when a plan was processed.
  CREATE TABLE IF NOT EXISTS checkResult(
    plan INTEGER NOT NULL,
    tenantSpuId INTEGER NOT NULL,
    colorId INTEGER NOT NULL,
    sizeId INTEGER NOT NULL,
    isCounted INTEGER NOT NULL,
    num REAL NOT NULL,
    diffNum REAL NOT NULL,
    PRIMARY KEY(plan, tenantSpuId, colorId, sizeId)
  ) WITHOUT ROWID;

  -- Revisions count on with each opening. After a restored backup other changes have the numbers
  -- that devices know: a device's number holds only up to where the next opening began.
  CREATE TABLE IF NOT EXISTS opening(id INTEGER PRIMARY KEY, name TEXT NOT NULL, rev INTEGER NOT NULL);
  CREATE TABLE IF NOT EXISTS counter(name TEXT PRIMARY KEY, num INTEGER NOT NULL) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS sent(
    key TEXT, unitId INTEGER, form TEXT NOT NULL, reply TEXT NOT NULL,
    PRIMARY KEY(key, unitId)
  ) WITHOUT ROWID;
  -- The records behind each of these, as the save has left them.
  CREATE TABLE IF NOT EXISTS savedRecords(
    key TEXT, unitId INTEGER, records TEXT NOT NULL,
    PRIMARY KEY(key, unitId)
  ) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS session(
    id TEXT PRIMARY KEY, userId INTEGER NOT NULL, data TEXT NOT NULL,
    usedDay INTEGER NOT NULL DEFAULT 0
  ) WITHOUT ROWID;
  -- What customers open on their phones, by tokens that nobody guesses.
  CREATE TABLE IF NOT EXISTS customerLink(
    token TEXT PRIMARY KEY, kind TEXT NOT NULL, id INTEGER NOT NULL, proof TEXT NOT NULL,
    UNIQUE(kind, id, proof)
  ) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS file(id TEXT PRIMARY KEY, type TEXT NOT NULL, content BLOB NOT NULL);
  CREATE TABLE IF NOT EXISTS filmPiece(
    id TEXT, place INTEGER, type TEXT NOT NULL, content BLOB NOT NULL, PRIMARY KEY(id, place)
  );
  -- The colours of photos whose ids don't end with them.
  CREATE TABLE IF NOT EXISTS photoColor(id TEXT PRIMARY KEY, color TEXT NOT NULL) WITHOUT ROWID;
`;

/** Columns that tables of older files lack. */
export const LATER_COLUMNS = [
  ['checkLine', 'isSettled'],
  ['checkLine', 'countedAt'],
  ['checkLine', 'settledBy'],
  ['soldLine', 'colorId'],
  ['soldLine', 'sizeId'],
  ['sold', 'letOff'],
  ['session', 'usedDay'],
];
