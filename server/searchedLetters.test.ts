import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { Form, Session } from './core/people/session';
import { run, tellWritten } from './core/records/db';
import { dateText } from './core/records/record';
import { attempt, openFullShop, undone } from './everyForm';
import { closeTestShop } from './testShop';

let boss: Session;
let formsOfBoss: Map<string, Form | undefined>;

beforeAll(() => {
  vi.spyOn(console, 'error').mockReturnValue();
  ({ boss, formsOfBoss } = openFullShop());
});
afterAll(closeTestShop);

const searches = readFileSync(join(__dirname, 'contract/methods.jsonl'), 'utf8')
  .trim()
  .split('\n')
  .map((line): { method: string; beside: string[]; json: string[] } => JSON.parse(line))
  .flatMap(({ method, beside, json }) => {
    const token = ['searchToken', 'searchKey'].find((name) => [...beside, ...json].includes(name));
    return token ? [{ method, token }] : [];
  });

/** The texts with letters in an answer, with their places. */
function textsIn(answer: unknown, path = ''): [path: string, text: string][] {
  if (typeof answer === 'string') return /\p{L}{2}/u.test(answer) ? [[path, answer]] : [];
  if (!answer || typeof answer !== 'object') return [];
  return Object.entries(answer).flatMap(([name, value]) =>
    textsIn(value, Number(name) >= 0 ? path : `${path}.${name}`),
  );
}

function listsOf(method: string, token: string) {
  const form = formsOfBoss.get(method) ?? {};
  const { id: _id, ...conditions } = form;
  const proDateGte = `${Number(dateText().slice(0, 4)) - 1}-01-01`;
  const year = { ...conditions, proDateGte, proDateLte: dateText() };
  return [year, conditions, form].map(
    (one) => (typed?: string) => textsIn(attempt(boss, method, { ...one, [token]: typed }).data),
  );
}

const PLAIN = 'qxz';
const LETTERS = 'José Ёлка ゴールド';
const TYPED = 'ごーるど елка jose ';

function renameAll(from: string, to: string) {
  run('UPDATE rec SET data = replace(data, ?, ?)', JSON.stringify(from), JSON.stringify(to));
  tellWritten('');
}

/** In a small shop these have no rows; sums and ids are no texts. */
const EMPTY = [
  'vx-dres-spu-listInSeasonalInv',
  'vx-rofa-aiTryOn-recordList',
  'vx-rofa-billedGifts-stat',
  'vx-rofa-chain-link-getLinkAskBillList',
  'vx-rofa-chain-pur-distBill-list',
  'vx-rofa-customerOperations-birthday-custList',
  'vx-rofa-customerOperations-churnCustList',
  'vx-rofa-customerOperations-couponExpiringCustList',
  'vx-rofa-customerOperations-inactiveCustList',
  'vx-rofa-diary-findProfitSum',
  'vx-rofa-fetchListCustForCoup',
  'vx-rofa-fetchSpuReturnList',
  'vx-rofa-fetchStatisticsCustomerAnalyseData',
  'vx-rofa-referral-listReferrer',
  'vx-rofa-sales-bill-accountPaySum',
];

test('what a list finds by a word in small English letters, it finds by words of any alphabet, as people type them', () => {
  type Place = { path: string; list: (typed?: string) => [string, string][] };
  const finds = ({ list }: Place, typed: string, text: string) =>
    list(typed).some(([, own]) => own === text);
  const places = new Map<string, Place[]>();
  for (const { method, token } of searches) {
    const known = new Set<string>();
    for (const list of listsOf(method, token)) {
      for (const [path, text] of list()) {
        if (known.has(path)) continue;
        known.add(path);
        const place = { path: method + path, list };
        if (finds(place, text, text)) places.set(text, [...(places.get(text) ?? []), place]);
      }
    }
  }
  const searched: string[] = [];
  const lost: string[] = [];
  for (const [text, all] of places) {
    undone(() => {
      renameAll(text, PLAIN);
      const own = all.filter((place) => finds(place, PLAIN, PLAIN));
      renameAll(PLAIN, LETTERS);
      searched.push(...own.map(({ path }) => path));
      lost.push(...own.filter((place) => !finds(place, TYPED, LETTERS)).map(({ path }) => path));
    });
  }
  expect(lost).toEqual([]);
  const tried = new Set(searched.map((path) => path.split('.')[0]));
  expect(searches.map(({ method }) => method).filter((method) => !tried.has(method))).toEqual(
    EMPTY,
  );
});
