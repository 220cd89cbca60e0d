import {
  copyFileSync,
  existsSync,
  mkdtempSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { gunzipSync } from 'node:zlib';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { RoundMode } from '../../../src/bill/RoundMode';
import { saveParam } from '../../core/params';
import { closeDb, openDb, rows } from '../../core/records/db';
import { dateText } from '../../core/records/record';
import { pagesAgree } from '../../statistics/recount/pagesAgree';
import { copyDemoShop } from '../demoShop';
import { prepareShop } from '../seed';
import { badLine } from './badLine';
import { DAY_MS, EXPECTED, FIRST, OTHER_SHOP, SECOND, type Worker, workIn } from './busyShop';
import { wholesaleWork } from './wholesale';
import { employ } from './workThrough';

// Others are tried with STORIES=20 FROM=3 STEPS=100.
const COUNT = Number(process.env.STORIES ?? 2);
const FROM = Number(process.env.FROM ?? 1);
const STEPS = Number(process.env.STEPS ?? 40);
const DAYS = 3;
const OPEN_MS = DAY_MS / 2;

/** Stories begin in a new shop, or with what an older program has left on this day. */
const FORMER_FILES = ['', '2026-12-25', '', '2026-12-23'];
const NEW_SHOP = '2026-12-29';
const ROUND_MODES = [RoundMode.None, RoundMode.Round, RoundMode.Ceil, RoundMode.Floor];
const MANAGER = '13800000002';
const CLERKS = ['13800000003', '13800000006'];
const WHOLESALER = '13800000031';

/** Some bills and goods are of a shop in which their maker doesn’t work at the moment. */
const ELSEWHERE =
  /请切换到对应门店|其他门店的单据|未与该上游|本店没有|对方没有|没有可操作|不能盘点/;

let folder: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'quillo-days-'));
});
afterEach(() => {
  closeDb();
  vi.useRealTimers();
  rmSync(folder, { recursive: true });
});

/** The shop's file on the first morning. */
function beginningOf(seed: number) {
  const former = FORMER_FILES[seed % FORMER_FILES.length];
  const [year, month, day] = (former || NEW_SHOP).split('-').map(Number);
  const start = new Date(year, month - 1, day + 1, 9).getTime();
  vi.useFakeTimers({ toFake: ['Date'], now: start });
  if (!former) {
    return { start, first: copyDemoShop(folder, { styles: 24, customers: 12, sales: 0 }) };
  }
  const first = join(folder, 'former.db');
  const stored = join(__dirname, '../../formerFiles', `${former}.db.gz`);
  writeFileSync(first, gunzipSync(readFileSync(stored)));
  return { start, first };
}

/** The server, whose power fails: nobody closes the file before the next start. */
function serverOf(first: string) {
  let file = first;
  let starts = 0;
  const start = () => {
    openDb(file);
    prepareShop();
  };
  start();
  return {
    restart() {
      starts += 1;
      const left = `${first}.${starts}`;
      for (const part of ['', '-wal']) {
        if (existsSync(file + part)) copyFileSync(file + part, left + part);
      }
      closeDb();
      file = left;
      start();
    },
  };
}

/** What the books come to, by what they count. */
const sums = () =>
  rows('SELECT what, round(sum(num), 2) num FROM total GROUP BY what')
    .map(({ what, num }) => `${what} ${num}`)
    .join(', ');

/** All that is in the books, and how many records there are of each kind. */
const books = () => [
  rows('SELECT * FROM total WHERE num <> 0'),
  rows('SELECT kind, unitId, shopId, flag, count(*) num FROM rec GROUP BY 1, 2, 3, 4'),
  rows('SELECT * FROM sold'),
  rows('SELECT * FROM soldLine'),
];

/** What pages say in the evening, where the bills say something else. */
const disagreements = (readers: Worker[]) =>
  pagesAgree(dateText(), readers).map(
    ({ page, figure, says, bills }) => `${page}: ${figure} is ${says}, by the bills ${bills}`,
  );

/** Three days of two shops and their wholesaler: the same for the same seed, whatever the line is like. */
function live(seed: number, isBad: boolean) {
  const { start, first } = beginningOf(seed);
  const { restart } = serverOf(first);
  const roundMode = ROUND_MODES[seed % ROUND_MODES.length];
  const boss = { id: '', unitId: 1, shopId: FIRST, userId: 101, isBoss: true, origin: '' };
  for (const shopId of [FIRST, SECOND]) {
    saveParam('shop', shopId, 'sales_roundoff_mode', String(roundMode), boss);
  }
  const people = employ(seed, roundMode);
  const { random, owner, manager, clerk, refusals } = people;
  const { deeds: wholesale, seller } = wholesaleWork(people);
  const deeds: Record<string, () => void> = { ...people.deeds, ...wholesale };
  const names = [...people.names, ...Object.keys(wholesale), 'takeIn', 'takeIn'];
  const line = badLine(seed, restart);

  function logIn(at: Worker, ...who: Parameters<typeof workIn>) {
    at.post('vx-mdm-user-logout');
    Object.assign(at, workIn(...who));
    if (isBad) line.connect(at, workIn(...who), workIn(...who));
  }
  function openShops() {
    restart();
    logIn(owner, FIRST);
    logIn(manager, SECOND, MANAGER);
    logIn(clerk, FIRST, CLERKS[0]);
    logIn(seller, seller.shopId, WHOLESALER, 3);
  }
  const changes: Record<number, () => void> = {
    0: openShops,
    [Math.floor(STEPS / 2)]: () => logIn(clerk, FIRST, CLERKS[1]),
    [Math.floor(STEPS * 0.8)]() {
      logIn(owner, SECOND);
      logIn(manager, FIRST, MANAGER);
    },
  };

  const diary: string[] = [];
  const evenings: unknown[] = [];
  for (let day = 0; day < DAYS; day += 1) {
    for (let step = 0; step < STEPS; step += 1) {
      vi.setSystemTime(start + day * DAY_MS + (step * OPEN_MS) / STEPS);
      changes[step]?.();
      const name = random.pick(names);
      deeds[name]();
      if (step % 10 === 9) line.deliver();
      diary.push(`day ${day + 1}, ${name}: ${sums()}`);
    }
    evenings.push(books());
    const others = [workIn(OTHER_SHOP, undefined, 2), workIn(seller.shopId, WHOLESALER, 3)];
    const readers = [workIn(FIRST), workIn(SECOND), ...others];
    if (isBad) expect(disagreements(readers)).toEqual([]);
  }
  return { diary, evenings, refusals };
}

test.each(Array.from({ length: COUNT }, (_, place) => FROM + place))(
  'three days of story %d end as they would on a good line, and all pages say what the bills say',
  (seed) => {
    const good = live(seed, false);
    closeDb();
    const bad = live(seed, true);
    const place = good.diary.findIndex((entry, index) => entry !== bad.diary[index]);
    // Nobody reads what follows from the first difference.
    expect(bad.diary[place]).toBe(good.diary[place]);
    expect(bad.refusals).toEqual(good.refusals);
    expect(bad.evenings).toEqual(good.evenings);
    const isStrange = (text: string) => !EXPECTED.test(text) && !ELSEWHERE.test(text);
    expect(good.refusals.filter(isStrange)).toEqual([]);
  },
);
