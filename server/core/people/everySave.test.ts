import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { Features, functionCodes } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { attempt, openFullShop, sessionOf } from '../../everyForm';
import { methods } from '../../methods';
import { closeTestShop } from '../../testShop';
import { rows, value } from '../records/db';
import { insert, update } from '../records/record';
import { type Kind, recordFields } from '../records/recordFields';
import type { Form, Session } from './session';

let boss: Session;
/** The methods with which somebody saves something, each with a form that works. */
let saves: [method: string, form: Form][];

/** What a call has written and booked. */
interface Written {
  records: { kind: Kind; unitId: number; record: Form }[];
  booked: string;
}

/** What comes of a form; nothing where it is refused. */
function savedBy(method: string, form: Form, who = boss): Written | undefined {
  const last = value('SELECT max(rev) FROM rec') ?? 0;
  const lastFlow = value('SELECT max(id) FROM flow') ?? 0;
  let written: Written | undefined;
  const { code } = attempt(who, method, form, () => {
    const found = rows<{ kind: Kind; unitId: number; data: string }>(
      `SELECT kind, unitId, data FROM rec WHERE rev > ?1 UNION ALL
       SELECT 'line', unitId, data FROM line WHERE bill IN (SELECT id FROM rec WHERE rev > ?1)`,
      last,
    );
    written = {
      records: found.map(({ data, ...one }) => ({ ...one, record: JSON.parse(data) })),
      booked: JSON.stringify(
        rows('SELECT what, a, b, c, d, num FROM flow WHERE id > ? ORDER BY id', lastFlow),
      ),
    };
  });
  return code === 0 ? written : undefined;
}

const NEWCOMERS: typeof saves = [
  ['vx-mdm-saveCustomer', { userName: '新客' }],
  ['vx-mdm-saveSupplier', { name: '新厂' }],
];

beforeAll(() => {
  vi.spyOn(console, 'error').mockReturnValue();
  const shop = openFullShop();
  boss = shop.boss;
  const known = [...shop.formsOfBoss].flatMap(([method, form = {}]) => {
    const { id: _id, ...anew } = form;
    const forms = form.id && !form.main ? [form, anew] : [form];
    const isSaving = (one: Form) => savedBy(method, one)?.records.length;
    return methods[method].isAllowed
      ? forms.filter(isSaving).map((one): (typeof saves)[number] => [method, one])
      : [];
  });
  saves = [...known, ...NEWCOMERS];
});
afterAll(closeTestShop);

/** Who changed something, when and for whom is never a form's to say. */
const OWN: Form = {
  unitId: 3,
  createdBy: 770_001,
  updatedBy: 770_002,
  createdDate: '1999-01-01 00:00:01',
  updatedDate: '1999-01-01 00:00:02',
};
const STRAY = 'stray';

/** The same form with these fields in each of its records. */
function withMore(given: unknown, more: Form): unknown {
  if (Array.isArray(given)) return given.map((one) => withMore(one, more));
  if (!given || typeof given !== 'object') return given;
  const own = Object.entries(given).map(([name, part]) => [name, withMore(part, more)]);
  return { ...more, ...Object.fromEntries(own) };
}

/** Where a record says what no form may. */
function strayIn(given: unknown, path: string): string[] {
  if (!given || typeof given !== 'object') return [];
  return Object.entries(given).flatMap(([name, part]) =>
    name === STRAY || (name in OWN && part === OWN[name])
      ? [`${path}.${name}`]
      : strayIn(part, Number(name) >= 0 ? path : `${path}.${name}`),
  );
}

/** A shop says of itself what it likes, under names of its own. */
const FREE = ['setting.value.stray'];

test('a save drops what no form can say, in each part of its form', () => {
  const more = { ...OWN, [STRAY]: 1 };
  const faults = saves.flatMap(([method, form]) =>
    [{ ...more, ...form }, withMore(form, more) as Form].flatMap((full) =>
      (savedBy(method, full)?.records ?? []).flatMap(({ kind, record }) =>
        strayIn(record, kind)
          .filter((place) => !FREE.includes(place))
          .map((place) => `${method}: ${place}`),
      ),
    ),
  );
  expect([...new Set(faults)]).toEqual([]);
});

const ANY = 'unitId shopId flag balance initScore storedBalance giftBalance rest';
const NAMES = [...new Set([ANY, ...Object.values(recordFields)].join(' ').split(' '))];

const OTHER = { unitId: 3, shopId: 31 };

/** Another business by its numbers; for the rest a value by which it is known again. */
function sampleOf(name: string) {
  if (/unitId$/i.test(name)) return OTHER.unitId;
  if (/(shop|org)Id$/i.test(name)) return OTHER.shopId;
  return 770_000 + NAMES.indexOf(name);
}

/** What ties a record to those of another business is set where both agree to it. */
const TIE = /^(buyer|partner|chain|twin|up|target)[A-Z].*(Id|Code|Sn|No)$|unitId$/;

/** Whether a record of the kind has this from its form. */
const isOwnField = (kind: Kind | 'line', name: string) =>
  kind === 'line' ||
  (`${recordFields[kind]} flag shopId`.split(' ').includes(name) && !TIE.test(name));

const recordsElsewhere = ({ records }: Written) =>
  records.flatMap(({ kind, unitId }) => (unitId === boss.unitId ? [] : kind)).join();

/** What somebody brings from before, and what beside its goods makes a purchase dearer. */
const MONEY_OF_FORMS = [
  'vx-rofa-savePurchaseBillBatch otherCost: books',
  'vx-mdm-saveCustomer balance: books',
  'vx-mdm-saveCustomer initScore: books',
  'vx-mdm-saveSupplier balance: books',
];

test('the fields of other records change nothing', () => {
  const faults = new Set<string>();
  for (const [method, form] of saves) {
    const plain = savedBy(method, form) as Written;
    /** What is wrong when these stand in the form, too. */
    const faultsOf = (names: string[], written: Written) => [
      ...(recordsElsewhere(written) === recordsElsewhere(plain) ? [] : ['another business']),
      ...(written.booked === plain.booked ? [] : ['books']),
      ...written.records.flatMap(({ kind, record }) =>
        names
          .filter((name) => record[name] === sampleOf(name) && !isOwnField(kind, name))
          .map((name) => `${kind}.${name}`),
      ),
    ];
    const send = (names: string[]) => {
      const more = Object.fromEntries(names.map((name) => [name, sampleOf(name)]));
      const main = form.main && { main: { ...more, ...form.main } };
      const written = savedBy(method, { ...more, ...form, ...main });
      const found = written && faultsOf(names, written);
      if (found && !found.length) return;
      if (names.length === 1) {
        for (const fault of found ?? []) faults.add(`${method} ${names}: ${fault}`);
        return;
      }
      // It is refused or wrong for one of them: the others are tried without it.
      const half = names.length >> 1;
      send(names.slice(0, half));
      send(names.slice(half));
    };
    send(NAMES.filter((name) => !(name in form) && !(name in (form.main ?? {}))));
  }
  expect([...faults]).toEqual(MONEY_OF_FORMS);
});

test('who may give neither money nor points brings none in with somebody new', () => {
  const { charge, chargeAdd, adjustScore } = Features.customer;
  const funcs = functionCodes
    .filter((id) => ![charge, chargeAdd, adjustScore].includes(id))
    .map((id) => ({ id }));
  const cols = [{ colAlias: Generals.providerBalance, mode: 0 }];
  const { id, code } = insert('role', { name: '登记', code: 'entry', funcs, cols }, boss);
  update('hr_staff', 105, { roleIds: String(id), roleCodes: code }, boss);
  const clerk = sessionOf('13800000005');
  for (const [method, form] of NEWCOMERS) {
    const saved = (more: Form) => Boolean(savedBy(method, { ...form, ...more }, clerk));
    const isCustomer = method === 'vx-mdm-saveCustomer';
    expect([{}, { balance: 500 }, { initScore: 500 }].map(saved)).toEqual([
      true,
      false,
      !isCustomer,
    ]);
  }
});
