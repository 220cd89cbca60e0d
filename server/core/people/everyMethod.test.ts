import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { RoleParamKeys } from '../../../src/core/parameters/RoleParamKeys';
import { Features, functionCodes } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { DictType } from '../../../src/db/DictType';
import { tableTypes } from '../../../src/db/tableTypes';
import { sightOfPrice } from '../../../src/goods/editor/goodsRights';
import { callAs } from '../../call';
import { attempt, of, openFullShop, placesThatDiffer, sessionOf, undone } from '../../everyForm';
import { methods } from '../../methods';
import { type Secret, UNSEEN } from '../../testSecrets';
import { closeTestShop } from '../../testShop';
import { saveParam } from '../params';
import { row, rows, run, tellWritten } from '../records/db';
import { dateText, get, insert, update } from '../records/record';
import { sayingIn, sayWhy } from '../texts/say';
import type { Form, Session } from './session';

/** What the names, notes and numbers of the first business begin with while others ask for them. */
const MARK = '机密';

let boss: Session;
/** The owner of another business, and a colleague whose position allows nothing. */
let stranger: Session;
let nobody: Session;
let nobodysRole: number;
let formsOfBoss: Map<string, Form | undefined>;

beforeAll(() => {
  vi.spyOn(console, 'error').mockReturnValue();
  ({ boss, formsOfBoss } = openFullShop());
  nobodysRole = insert('role', { name: '无权限', code: 'none', funcs: [], cols: [] }, boss).id;
  update('hr_staff', 105, { roleIds: String(nobodysRole), roleCodes: 'none' }, boss);
  [stranger, nobody] = ['13800000031', '13800000005'].map(sessionOf);
});
afterAll(closeTestShop);

/** What changes something and asks for no right: one's own login, device and order of things, papers. */
const FOR_EVERYBODY = [
  'vx-amkt-acct-receiveSmsShop',
  'vx-amkt-fetchDefaultCardTemplate',
  'vx-amkt-fetchVIPCardShareURL',
  'vx-amkt-shopSms-billRemind',
  'vx-config-batchUpdateDictShowOrder',
  'vx-config-func-shortcut-updateOwnerShortcut',
  'vx-config-saveSystemParam',
  'vx-config-ugr-unit-transUpdateIndustry',
  'vx-dres-fetchGoodsDetails',
  'vx-dres-findSpuByImage',
  'vx-dres-getShareId',
  'vx-mdm-cancelSelfAuthorization',
  'vx-mdm-merchant-getWalletParams',
  'vx-mdm-org-shop-updateShowOrder',
  'vx-mdm-rofa-login',
  'vx-mdm-rofa-loginByPassword',
  'vx-mdm-rofa-loginMockToken',
  'vx-mdm-staff-updateRofaPassword',
  'vx-mdm-updateStaffLoginPwd',
  'vx-mdm-user-closeAccount',
  'vx-mdm-user-cust-updateNewCustFront',
  'vx-mdm-user-logout',
  'vx-mdm-user-setUserLocation',
  'vx-omc-aiFitting-seller-genShareId',
  'vx-printer-cloudPrintTest',
  'vx-printer-deletePrintPrinter',
  'vx-printer-device-config-save',
  'vx-printer-hidePrintPrinter',
  'vx-printer-printTest',
  'vx-printer-registerDevice',
  'vx-printer-saveCloudPrinterNo',
  'vx-printer-savePrintPrinter',
  'vx-printer-savePrintSetting',
  'vx-printer-tagPrint',
  'vx-rofa-chain-shop-list',
  'vx-rofa-feedback-save',
  'vx-rofa-message-makeMsg2Read',
  'vx-rofa-salesbill-checkMisPayFlag',
  'vx-rofa-svipBill-checkMisPayFlag',
  'vx-rofa-updateBeginnerTaskProgress',
  'vx-rofa-viprecharge-checkMisPayFlag',
];

test('each method has a form here that works for the boss', () => {
  const without = [...formsOfBoss].filter(([, form]) => !form).map(([name]) => name);
  expect(without).toEqual([]);
});

test('whoever has no rights changes only what everybody may', () => {
  const open = Object.keys(methods).filter(
    (name) =>
      methods[name].isAllowed &&
      !attempt(nobody, name, formsOfBoss.get(name) ?? {}).msg.includes('权限'),
  );
  expect(open.sort()).toEqual(FOR_EVERYBODY);
});

/** The same form again and again, each time without another one of its parts. */
const withoutParts = (form: Form): Form[] =>
  Object.entries(form).flatMap(([name, given]) => {
    const { [name]: _left, ...rest } = form;
    const inner = given && typeof given === 'object' ? withoutParts(given) : [];
    const inList = (part: Form) => (Array.isArray(given) ? Object.values(part) : part);
    return [rest, ...inner.map((part) => ({ ...form, [name]: inList(part) }))];
  });

test('a form that lacks a part is answered or refused, and breaks no method', () => {
  const broken = [...formsOfBoss].flatMap(([name, form = {}]) =>
    [{}, ...withoutParts(form)].flatMap((lacking) =>
      attempt(boss, name, lacking).code === -500 ? `${name} ${JSON.stringify(lacking)}` : [],
    ),
  );
  expect(broken).toEqual([]);
});

/** All that belongs to the first business, in a few numbers. */
const state = () =>
  JSON.stringify(
    row(`SELECT (SELECT max(rev) FROM rec WHERE unitId = 1) newest,
      (SELECT count(*) FROM rec WHERE unitId = 1) records,
      (SELECT sum(id) FROM line WHERE unitId = 1) lines,
      (SELECT sum(id) FROM flow WHERE a IN (SELECT id FROM rec WHERE unitId = 1)) booked`),
  );

test.each([{ list: [] }, { ids: [] }])(
  'no empty %o beside the rest of a form does without a right',
  (decoy) => {
    const before = state();
    const open = [...formsOfBoss].flatMap(([name, form]) => {
      let isChanged = false;
      const { code } = attempt(nobody, name, { ...form, ...decoy }, () => {
        isChanged = state() !== before;
      });
      return code === 0 && isChanged && !FOR_EVERYBODY.includes(name) ? [name] : [];
    });
    expect(open).toEqual([]);
  },
);

test('who may only add changes no offer or transfer, whatever stands beside its number', () => {
  const { transferOut, timeLimitD, fullReduction } = Features;
  const funcs = [transferOut.add, timeLimitD.add, fullReduction.add].map((id) => ({ id }));
  update('role', nobodysRole, { funcs }, boss);
  const saved = {
    'vx-act-secondKill-save': 'secondKill',
    'vx-act-saveFull': 'activity',
    'vx-rofa-saveTransfersBill': 'transfer',
  } as const;
  const messages = Object.entries(saved).flatMap(([name, kind]) => {
    const form = { ...formsOfBoss.get(name), id: of(kind) };
    return [{}, { main: { id: 0 } }].map((more) => attempt(nobody, name, { ...form, ...more }).msg);
  });
  update('role', nobodysRole, { funcs: [] }, boss);
  const refusal = expect.stringContaining('您当前暂无该权限');
  expect(messages).toEqual(messages.map(() => refusal));
});

test('whoever leads another business neither changes nor learns anything of this one', () => {
  for (const field of ['name', 'userName', 'codeName', 'title', 'actName', 'rem', 'billNo']) {
    const start = `"${field}":"`;
    run('UPDATE rec SET data = replace(data, ?, ?) WHERE unitId = 1', start, start + MARK);
  }
  tellWritten('');
  expect(JSON.stringify(attempt(boss, 'vx-dres-spu-list', {}))).toContain(MARK);
  const before = state();
  const faults: string[] = [];
  for (const [name, form = {}] of formsOfBoss) {
    const reply = attempt(stranger, name, form, () => {
      if (state() !== before) faults.push(`${name} changes something`);
    });
    if (JSON.stringify(reply).includes(MARK)) faults.push(`${name} tells something`);
  }
  expect(faults).toEqual([]);
});

/** What only some of the staff are told, by the kinds of records that say it. */
const SECRETS = {
  bills: ["json_extract(data, '$.billNo') <> ''", ['billNo']],
  numbers: ["kind = 'sc_user_cust'", ['mobile']],
  customers: ["kind = 'sc_user_cust'", ['userName']],
  suppliers: ["kind = 'sc_org_supp'", ['name', 'telephone', 'mobile']],
  costs: ["kind IN ('dres_style', 'dres_shop_sku')", ['purPrice']],
  prices: [
    "kind IN ('dres_style', 'dres_shop_sku')",
    ['stdprice1', 'stdprice2', 'stdprice3', 'stdprice4', 'stdprice5'],
  ],
  ratios: [
    `(kind IN ('sc_org_supp', 'dres_style_class') OR kind = 'sc_dict'
      AND json_extract(data, '$.typeId') IN (${DictType.brand}, ${DictType.priceType}))`,
    ['calcPriceConfig', 'props'],
  ],
  rent: ["kind = 'shop'", ['annualRent']],
} as const;
const SECRET = 77_777.77;
const LIST_PRICES = Object.values(sightOfPrice);

function mark([where, fields]: (typeof SECRETS)[keyof typeof SECRETS]) {
  for (const field of fields) {
    const known = `json_extract(data, '$.${field}')`;
    run(
      `UPDATE rec SET data = json_set(data, '$.${field}',
         CASE typeof(${known}) WHEN 'text' THEN ? || ${known} ELSE ? END)
       WHERE unitId = 1 AND ${known} <> '' AND ${where}`,
      String(SECRET),
      SECRET,
    );
  }
}

/** What somebody needs for his work although he isn't shown it elsewhere. */
const NEEDED: Partial<Record<keyof typeof SECRETS, string[]>> = {
  // Whoever makes a bill, gives out coupons or changes customers chooses them by name.
  customers: [
    'vx-syncdata sc_user_cust',
    'vx-mdm-listCustForCouponV2',
    'vx-mdm-user-cust-getFullDtoById',
  ],
  // At some of them a till sells what it doesn't list.
  prices: ['vx-syncdata dres_style', 'vx-syncdata dres_shop_sku'],
};

test.each<[string, () => Form, (keyof typeof SECRETS)[]]>([
  [
    'has no rights',
    () => ({ funcs: [] }),
    ['bills', 'numbers', 'suppliers', 'costs', 'ratios', 'rent'],
  ],
  [
    'may see no customers',
    () => ({
      funcs: functionCodes.filter((id) => id !== Features.customer.query).map((id) => ({ id })),
    }),
    ['customers'],
  ],
  [
    'sees neither figures nor numbers',
    () => ({
      funcs: functionCodes
        .filter((id) => id !== Features.customer.checkPhone)
        .map((id) => ({ id })),
    }),
    ['numbers', 'suppliers', 'costs'],
  ],
  [
    'sees no list prices',
    () => ({
      funcs: functionCodes.filter((id) => !LIST_PRICES.includes(id)).map((id) => ({ id })),
    }),
    ['prices'],
  ],
])('whoever %s is told nothing that isn’t for him', (_who, position, secrets) => {
  const before = rows<{ id: number; data: string }>('SELECT id, data FROM rec WHERE unitId = 1');
  for (const secret of secrets) mark(SECRETS[secret]);
  const cols = Object.values(Generals).map((colAlias) => ({ colAlias, mode: 0 }));
  update('role', nobodysRole, { ...position(), cols }, boss);
  tellWritten('');
  const copies = tableTypes.map((table) => ['vx-syncdata', { table }] as const);
  const telling = [...formsOfBoss, ...copies].flatMap(([name, form = {}]) => {
    const { code, data } = attempt(nobody, name, form);
    const told = JSON.stringify(data ?? {});
    const place = told.indexOf(String(SECRET));
    const what = name === 'vx-syncdata' ? `${name} ${form.table}` : name;
    if (secrets.some((secret) => NEEDED[secret]?.includes(what))) return [];
    return code === 0 && place >= 0 ? `${what} …${told.slice(Math.max(0, place - 30), place)}` : [];
  });
  for (const { id, data } of before) run('UPDATE rec SET data = ? WHERE id = ?', data, id);
  tellWritten('');
  expect(telling).toEqual([]);
});

/** What every second record says, while the others say the other: `mobile` has the same end each time. */
const HIDDEN_WORDS = {
  mobile: ["kind IN ('sc_user_cust', 'cardVisitor')", '1381111', '1389999'],
  name: ["kind = 'sc_org_supp'", '甲甲厂', '乙乙厂'],
} as const;

const renameAll = (field: keyof typeof HIDDEN_WORDS, isOther: 0 | 1) => {
  const [where, one, other] = HIDDEN_WORDS[field];
  run(
    `UPDATE rec SET data = json_set(data, '$.${field}',
       CASE id % 2 WHEN ? THEN ? ELSE ? END || substr(10000 + id, -4)) WHERE unitId = 1 AND ${where}`,
    isOther,
    one,
    other,
  );
  tellWritten('');
};

test.each<[string, keyof typeof HIDDEN_WORDS, Form[]]>([
  [
    'customers’ numbers',
    'mobile',
    [{ searchToken: '81111' }, { mobileGte: '1385' }, { orderBy: 'mobile' }],
  ],
  [
    'suppliers’ names',
    'name',
    [{ searchToken: '甲甲' }, { searchKey: '甲甲' }, { nameGte: '甲' }, { orderBy: 'name' }],
  ],
])('no search, condition or order tells %s to who may not see them', (_what, field, questions) => {
  const before = rows<{ id: number; data: string }>('SELECT id, data FROM rec WHERE unitId = 1');
  const funcs = functionCodes
    .filter((id) => id !== Features.customer.checkPhone)
    .map((id) => ({ id }));
  const cols = [{ colAlias: Generals.provider, mode: 0 }];
  update('role', nobodysRole, { funcs, cols }, boss);
  const lists = [...formsOfBoss].filter(([name, form]) =>
    Array.isArray(attempt(nobody, name, form ?? {}).data?.rows),
  );
  const asked = lists.flatMap(([name, form]) =>
    questions.map((more) => [name, { ...form, ...more }] as const),
  );
  // Answers say when something was saved, and a second may pass meanwhile.
  vi.setSystemTime(Date.now());
  const answers = ([0, 0, 1] as const).map((isOther) => {
    renameAll(field, isOther);
    return asked.map(([name, form]) => JSON.stringify(attempt(nobody, name, form)));
  });
  vi.useRealTimers();
  for (const { id, data } of before) run('UPDATE rec SET data = ? WHERE id = ?', data, id);
  tellWritten('');
  const [first, again, other] = answers;
  const telling = asked.filter((_one, at) => first[at] === again[at] && first[at] !== other[at]);
  expect(telling).toEqual([]);
});

/** Everything that somebody can ask for: with the boss's form, and lists with their rows of a year. */
let questions: [method: string, form: Form][];

function everyQuestion() {
  const year = {
    proDateGte: `${Number(dateText().slice(0, 4)) - 1}-01-01`,
    proDateLte: dateText(),
  };
  return [...formsOfBoss].flatMap(([name, form = {}]) => {
    const { id: _id, ...conditions } = form;
    const lists = [{ ...conditions, ...year }, {}].map((one) => ({ ...one, hashKey: undefined }));
    const telling = lists.filter((one) => attempt(boss, name, one).data?.rows?.length);
    return [form, ...telling].map((one): [string, Form] => [name, one]);
  });
}

/** The answers, with the files and messages that came of them. */
const askAll = (asked: typeof questions) =>
  asked.map(([name, form]) => {
    const before = row<{ files: number; rev: number }>(
      'SELECT (SELECT max(rowid) FROM file) files, (SELECT max(rev) FROM rec) rev',
    );
    let left: unknown;
    const { data } = attempt(nobody, name, form, () => {
      left = {
        files: rows('SELECT hex(content) content FROM file WHERE rowid > ?', before?.files ?? 0),
        messages: rows("SELECT data FROM rec WHERE kind = 'message' AND rev > ?", before?.rev ?? 0),
      };
    });
    return { [name]: { data, left } };
  });

/** A position with all functions and figures, but for what is named. */
function give(hidden = '', { params = {}, without = [] }: Partial<Secret> = {}) {
  const funcs = functionCodes.filter((id) => !without.includes(id)).map((id) => ({ id }));
  const cols = Object.values(Generals).map((colAlias) => ({
    colAlias,
    mode: colAlias === hidden ? 0 : 1,
  }));
  update('role', nobodysRole, { funcs, cols }, boss);
  for (const [code, val] of Object.entries(params)) {
    saveParam('role', nobodysRole, code, val, boss);
  }
}

test.each(Object.entries(UNSEEN))('without %s no answer depends on it', (right, secret) => {
  questions ??= everyQuestion();
  const { before, change, isTold = /./, questions: more, open = [] } = secret;
  vi.setSystemTime(Date.now());
  const found = undone(() => {
    before?.(boss);
    tellWritten('');
    const changed = (asked: typeof questions) =>
      undone(() => {
        change(boss);
        tellWritten('');
        return askAll(asked);
      });
    // Most have nothing to do with it, whoever asks.
    give();
    const asked = [...questions, ...(more?.() ?? [])].filter(([name]) => isTold.test(name));
    const known = askAll(asked);
    const other = changed(asked);
    const telling = asked.filter(
      (_one, at) => JSON.stringify(known[at]) !== JSON.stringify(other[at]),
    );
    expect(telling.length).toBeGreaterThan(0);
    give(right, secret);
    return placesThatDiffer(askAll(telling), askAll(telling), changed(telling));
  });
  vi.useRealTimers();
  expect(found.sort()).toEqual([...open].sort());
});

test('who may not say who made something names nobody else, but whoever took money', () => {
  const { MODIFY_SALE_BILL_OWNER: onNew, MODIFY_SALE_BILL_OWNER_ON_EDIT: onEdit } = RoleParamKeys;
  const { id } = insert('hr_staff', { userName: '别人', shopId: 11 }, boss);
  const other = { ownerId: id, ownerIds: String(id), deliver: id };
  const namedBy = (params: Record<string, string>) =>
    undone(() => {
      give('', { params });
      const kinds = [...formsOfBoss].flatMap(([name, form = {}]) => {
        const main = form.main && { main: { ...form.main, ...other } };
        const found: string[] = [];
        attempt(nobody, name, { ...form, ...other, ...main }, () => {
          const made = rows<{ kind: string }>(
            `SELECT kind FROM rec WHERE unitId = 1 AND id <> ?1 AND (json_extract(data, '$.ownerId') = ?1
             OR json_extract(data, '$.deliver') = ?1)`,
            id,
          );
          found.push(...made.map(({ kind }) => kind));
        });
        return found;
      });
      return [...new Set(kinds)].sort();
    });
  expect(namedBy({ [onNew]: '0', [onEdit]: '0' })).toEqual(['recharge', 'supplierPayment']);
  expect(namedBy({ [onNew]: '1', [onEdit]: '1' }).length).toBeGreaterThan(10);
});

const HAN = /[\u3400-\u9fff]/;

/** Where there is Chinese in an answer, and what. */
function chineseIn(answer: unknown, path = ''): string[] {
  if (typeof answer === 'string') return HAN.test(answer) ? [`${path}: ${answer}`] : [];
  if (!answer || typeof answer !== 'object') return [];
  return Object.entries(answer).flatMap(([name, value]) =>
    chineseIn(value, Number(name) >= 0 ? path : `${path}.${name}`),
  );
}

/** The same with something that is missing, or no number that anybody means. */
const wrongForms = (form: Form): Form[] =>
  Object.entries(form).flatMap(([name, given]) => [
    { ...form, [name]: undefined },
    { ...form, [name]: typeof given === 'string' ? '?' : -7 },
    ...(given && typeof given === 'object'
      ? wrongForms(given).map((part) => ({
          ...form,
          [name]: Array.isArray(given) ? Object.values(part) : part,
        }))
      : []),
  ]);

/** Places are called what stands on a parcel. */
const NAMING_PLACES = ['vx-config-region-export', 'vx-pay-findRegions'];

test('whoever reads no Chinese finds none that nobody has typed', () => {
  closeTestShop();
  const faults = new Set<string>();
  sayingIn('en', () => {
    ({ boss, formsOfBoss } = openFullShop('en'));
    const asked = [...formsOfBoss].filter(([name]) => !NAMING_PLACES.includes(name));
    const lookAt = (name: string, { msg, data }: Form) => {
      for (const found of chineseIn({ msg: sayWhy(msg), data }, name)) faults.add(found);
    };
    for (const [name, form = {}] of asked) lookAt(name, attempt(boss, name, form));
    // What the server has written meanwhile is read too.
    for (const [name, form = {}] of asked) {
      lookAt(name, callAs(boss, name, { hashKey: randomUUID(), ...form }));
    }
    for (const [name, form = {}] of asked) lookAt(name, attempt(boss, name, form));
    // Names and numbers that somebody has already.
    const { userName, mobile } = get('sc_user_cust', of('sc_user_cust'), boss);
    for (const [place, checkToken] of [userName, mobile].entries()) {
      const form = { checkType: place + 1, checkToken };
      lookAt('vx-mdm-userCust-checkUq', attempt(boss, 'vx-mdm-userCust-checkUq', form));
    }
    for (const [name, form = {}] of asked) {
      for (const wrong of wrongForms(form)) lookAt(name, attempt(boss, name, wrong));
    }
  });
  expect([...faults]).toEqual([]);
});

const REMARK = 'Call me back\n'.repeat(8_000);

/** The same with one number, or one text, of a size that nobody means. */
const oversized = (form: Form, size: number | string): Form[] =>
  Object.entries(form).flatMap(([name, given]) => {
    if (name === 'hashKey') return [];
    if (given && typeof given === 'object') {
      return oversized(given, size).map((part) => ({
        ...form,
        [name]: Array.isArray(given) ? Object.values(part) : part,
      }));
    }
    const isNumber = given !== '' && Number.isFinite(Number(given));
    if (typeof size === 'string') {
      return typeof given === 'string' ? [{ ...form, [name]: size }] : [];
    }
    // Ids only lead to nothing.
    if (!isNumber || /ids?$/i.test(name)) return [];
    return [{ ...form, [name]: typeof given === 'string' ? String(size) : size }];
  });

/** The owner of each business, in one of its shops. */
const owners = (): Session[] =>
  rows<Session>(
    `SELECT unitId, min(shopId) shopId, min(id) userId FROM rec WHERE kind = 'hr_staff'
     AND json_extract(data, '$.roleCodes') LIKE '%gm%' GROUP BY unitId`,
  ).map((owner) => ({ ...boss, ...owner }));

const isWriting = ([name]: [string, unknown]) => Boolean(methods[name].isAllowed);

const whatOwnersRead = () =>
  owners().flatMap((owner) =>
    [...formsOfBoss].flatMap(([name, form = {}]) => {
      if (isWriting([name, form])) return [];
      const { id: _id, hashKey: _key, ...conditions } = form;
      const ask = () => attempt(owner, name, conditions);
      return ask().code === 0 ? [{ name: `${name} of ${owner.unitId}`, ask }] : [];
    }),
  );
let lists: ReturnType<typeof whatOwnersRead>;

test.each<[string, number | string, RegExp]>([
  ['a number of 16 digits', 1e16, /[:[,]-?\d{16}|e\+/],
  ['one as far below 0', -1e16, /[:[,]-?\d{16}|e\+/],
  ['next to nothing', 1e-9, /[:[,]-?[\d.]+e-/],
  ['a text without end', REMARK, /(Call me back\\n){99}/],
])('%s is refused in words, or does no harm', (_what, size, traces) => {
  lists ??= whatOwnersRead();
  const faults = undone(() => {
    const broken = [...formsOfBoss].filter(isWriting).flatMap(([name, form = {}]) =>
      oversized(form, size).flatMap((one) => {
        const hashKey = randomUUID();
        const key = one.main ? { main: { ...one.main, hashKey } } : { hashKey };
        return callAs(boss, name, { ...one, ...key }).code === -500 ? [name] : [];
      }),
    );
    const changed = lists.filter(({ ask }) => {
      const { code, data } = ask();
      return code !== 0 || traces.test(JSON.stringify(data));
    });
    return [...new Set(broken), ...changed.map(({ name }) => name)];
  });
  expect(faults).toEqual([]);
});
