/*
 * Starts the server on a free port over a copy of the demonstration shop and talks to it as tills,
 * phones, browsers and strangers do: by forms, WebSockets and bare connections. Two tests run it
 * as a process of its own, to kill it; the others that need it start it in this process, where
 * they can also write records directly, fake timers and listen to the console. The servers share
 * one database file, so sales, sessions and customers of one test are still there in the next.
 * `caller` posts a form, and `logIn` builds on it a function that sends the session along. Each
 * test has to close or kill its server itself.
 */
import { type ChildProcess, execFileSync, spawn, spawnSync } from 'node:child_process';
import { randomBytes } from 'node:crypto';
import { once } from 'node:events';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { request } from 'node:http';
import { request as requestSecurely } from 'node:https';
import { connect } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { TLSSocket } from 'node:tls';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { FlagCode } from '../src/finance/onlinePay/FlagCode';
import { salesToBuyer } from './chain/wholesale';
import { savePdf, saveTable } from './core/documents/files';
import { readWorkbook } from './core/documents/readWorkbook';
import type { Form, Session } from './core/people/session';
import { dateText, insert, records } from './core/records/record';
import { testControl } from './core/testControl';
import { memberCardAddress } from './customer/memberCards';
import { ownToken } from './customer/ownPage';
import { copyDemoShop } from './demo/demoShop';
import { demoLogins } from './demo/seed';
import { devicesPath, newStickersPath, paperPath, startServer, wholesalerPath } from './main';
import { startPrintProgram } from './pages/printProgram';
import { keepPaper } from './print/printedPapers';

/**
 * A folder of its own for each run, so that two runs at once don't write into the same database.
 * It goes when the tests are over.
 */
const folder = mkdtempSync(join(tmpdir(), 'quillo-server-'));
const dbFile = copyDemoShop(folder, { styles: 12, customers: 5, sales: 0 });
const staticDir = join(folder, 'dist');

beforeAll(() => {
  mkdirSync(staticDir);
  writeFileSync(join(staticDir, 'index.html'), '<p>shop</p>');
  // 5000 letters and two quotation marks make 5002 characters, a length that is checked again
  // after the script has been compressed and unpacked.
  writeFileSync(join(staticDir, 'app.js'), `"${'x'.repeat(5000)}"`);
  // Lies beside the static folder, not in it: a request that climbs out of `dist` would find it.
  writeFileSync(join(folder, 'secret.txt'), 'secret');
});
afterAll(() => rmSync(folder, { recursive: true }));

const caller =
  (url: string) =>
  async (apiKey: string, jsonParam: unknown = {}, fields: Form = {}): Promise<Form> => {
    // `fields` comes last, so a test may replace even `jsonParam`. The parameters travel as JSON
    // text inside an ordinary form.
    const form = { apiKey, jsonParam: JSON.stringify(jsonParam), ...fields };
    const response = await fetch(`${url}/api.do`, {
      method: 'POST',
      body: new URLSearchParams(form),
    });
    return (await response.json()) as Form;
  };

const [{ account, password }] = demoLogins;

/**
 * `force` ends a login on another device where the account allows only so many; without it such a
 * login is refused.
 */
async function logIn(url: string, mobile = account, force = false) {
  const post = caller(url);
  const { data } = await post('vx-mdm-rofa-loginByPassword', { mobile, password, force });
  const { sessionId } = data;
  return (apiKey: string, jsonParam?: unknown) => post(apiKey, jsonParam, { sessionId });
}

/** The server as a process of its own, so that it can be killed. */
async function startProcess() {
  // Port 0 lets the system choose a free one, so the process has to tell which it got. Its output
  // is piped to be read here, while its errors go straight to the console of the tests.
  const child = spawn(process.execPath, ['--import', 'tsx', 'server/main.ts'], {
    env: { ...process.env, PORT: '0', DB: dbFile },
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  const url = await new Promise<string>((resolve) => {
    // Only the first piece of output counts, because a promise is settled once. It has to contain
    // the address; otherwise the result is empty and the first request fails.
    child.stdout?.on('data', (text) => resolve(String(text).match(/http:\S+/)?.[0] ?? ''));
  });
  return { child, url };
}

async function kill(child: ChildProcess) {
  // Listens before the signal is sent, so that the exit can't be missed. SIGKILL can't be caught:
  // the server gets no chance to finish or tidy up anything.
  const ended = new Promise((resolve) => child.once('exit', resolve));
  child.kill('SIGKILL');
  await ended;
}

type Asker = Awaited<ReturnType<typeof logIn>>;

/** Sells one piece for 50 in cash, under a key of one's own. */
async function seller(ask: Asker) {
  // Takes the first piece of goods and the first account of the shop. The account is returned as
  // it stood before the sales, so that its balance can be compared later.
  const [sku] = (await ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 })).data.rows;
  const [account] = (await ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 })).data.rows;
  const { tenantSpuId, colorId, sizeId } = sku;
  const line = { tenantSpuId, colorId, sizeId, num: 1, price: 50, realPrice: 50, money: 50 };
  const payway = { typeId: 1, accountId: account.id, money: 50, payFlag: 1, tallyType: 1 };
  const sell = async (hashKey: string): Promise<number> => {
    const main = { hashKey, compId: 0, totalMoney: 50 };
    // One piece at 50, paid with 50, leaves a balance of 0: goods, payment and total have to
    // agree.
    const form = { isPend: 0, main, details: [line], payways: [payway], fin: { balance: 0 } };
    return (await ask('vx-rofa-saveBill', form)).data.val;
  };
  return { account, sell };
}

const salesIn = async (ask: Asker): Promise<Form[]> =>
  (await ask('vx-rofa-sales-bill-list', { hashKeyNe: '', srcType: 1, pageSize: 0 })).data.rows;

test('a server killed in the middle of its work keeps all that it answered, and nothing by halves', async () => {
  const { child, url } = await startProcess();
  const { account, sell } = await seller(await logIn(url));
  const answered: number[] = [];
  const sellOn = async (clerk: number) => {
    // The loop has no end of its own. It stops when a request fails because the server is gone.
    for (let number = 0; ; number += 1) {
      answered.push(await sell(`${clerk} ${number}`));
      // Each clerk looks at the count right after adding to it, so exactly one of them sees 60 and
      // kills the server, while the sales of the others are under way.
      if (answered.length === 60) await kill(child);
    }
  };
  // All six end in a rejection once the server is dead, which is expected here; `Promise.all`
  // would fail the test.
  await Promise.allSettled([1, 2, 3, 4, 5, 6].map(sellOn));

  const again = await startProcess();
  const now = await logIn(again.url);
  // Keys such as "3 17", clerk and number, mark the sales of this test and leave out others in the
  // same file.
  const sold = (await salesIn(now)).filter((bill) => /^\d \d+$/.test(bill.hashKey));
  // More sales than answers are allowed: one may have been saved whose answer never arrived. An
  // answered sale that is missing is not.
  expect(sold.map(({ id }: Form) => id)).toEqual(expect.arrayContaining(answered));
  const [{ balMoney }] = (await now('vx-fin-acct-list-by-tenantReal', { id: account.id })).data
    .rows;
  // Compares money with the sales found, not with the answers: 62 saved bills must have brought
  // 3100. A bill without its payment, or a payment without its bill, would show here.
  expect(balMoney - account.balMoney).toBe(sold.length * 50);
  await kill(again.child);
});

/**
 * `error` is set when the program can't be started at all. Then the next test is skipped.
 */
const hasSqlite = !spawnSync('sqlite3', ['-version']).error;

test.runIf(hasSqlite)(
  'whoever opens the file with another program sees all sales, and costs the shop none',
  async () => {
    const countSales = `SELECT count(*) FROM rec WHERE data LIKE '%"read %';`;
    // One was open before the shop, and is closed in the middle of its sales.
    const former = spawn('sqlite3', [dbFile], { stdio: ['pipe', 'pipe', 'inherit'] });
    former.stdin.write(`${countSales}\n`);
    // The first output shows that the other program has really opened the file and read from it
    // before the server starts.
    await once(former.stdout, 'data');
    const { child, url } = await startProcess();
    const { sell } = await seller(await logIn(url));
    const answered = [await sell('read 1')];
    former.stdin.end();
    await once(former, 'exit');
    answered.push(await sell('read 2'));

    // The third sale comes later, so the other program has to see exactly two: the one made while
    // the former reader was open, and the one after it had closed.
    expect(execFileSync('sqlite3', [dbFile, countSales], { encoding: 'utf8' }).trim()).toBe('2');
    // The other program may look, but its attempt to delete everything has to fail, and the shop
    // must be able to sell on afterwards.
    const change = spawnSync('sqlite3', [dbFile, 'DELETE FROM rec'], { encoding: 'utf8' });
    expect(change.stderr).toContain('readonly');
    answered.push(await sell('read 3'));
    await kill(child);

    // The sales have to survive a kill as well, after another program has opened and closed the
    // file in between.
    const again = await startProcess();
    const sold = await salesIn(await logIn(again.url));
    expect(sold.map(({ id }) => id)).toEqual(expect.arrayContaining(answered));
    await kill(again.child);
  },
);

test('a page of goods is compressed on its way', async () => {
  const server = await startServer({ port: 0, dbFile });
  const url = `http://localhost:${server.port}`;
  const { data } = await caller(url)('vx-mdm-rofa-loginByPassword', { mobile: account, password });
  const form = { apiKey: 'vx-syncdata', table: 'dres_style_detail', sessionId: data.sessionId };
  // Asks with `fetch` itself, because `caller` returns only the parsed body and the header is
  // needed here. `fetch` unpacks gzip on its own, so the rows can be read as usual.
  const response = await fetch(`${url}/api.do`, {
    method: 'POST',
    body: new URLSearchParams(form),
  });
  expect(response.headers.get('content-encoding')).toBe('gzip');
  expect((await response.json()).data.rows.length).toBeGreaterThan(50);
  await server.close();
});

test('a device hears what changes in its shop, and of another login without its secret', async () => {
  // Only intervals are faked, and before the server starts, so that its own are among them. Other
  // timers stay real, because the network needs them.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  const server = await startServer({ port: 0, dbFile });
  const url = `http://localhost:${server.port}`;
  // The stream is opened under a name that nobody owns yet; it gets the news of a session only
  // when `registerMessageCid` ties the two together.
  const { body } = await fetch(`${url}/push?cid=phone`);
  const reader = body?.pipeThrough(new TextDecoderStream()).getReader();
  let heard = '';
  // Reads on until the text has come, however it is cut into pieces. If it never comes, the test
  // runs into its time limit; if the stream ends first, the error names what was missing.
  const hear = async (text: string) => {
    while (!heard.includes(text)) {
      const read = await reader?.read();
      if (read?.done) throw new Error(`The stream ended without ${text}`);
      heard += read?.value;
    }
  };
  const oneDevice = '13800000007';
  const old = await logIn(url, oneDevice);
  await old('vx-mdm-user-registerMessageCid', { cid: 'phone' });
  // In the evening nobody asks anything any more.
  const evening = { title: '今日日报', tagOne: 'salesDaily', readFlag: 0, userId: 107 };
  // Written past the server's calls, so no request can set off the news: only an interval, moved
  // on by five seconds, can find the message.
  insert('message', evening, { unitId: 1, shopId: 12, userId: 101 } as Session);
  vi.advanceTimersByTime(5_000);
  await hear('今日日报');
  const boss = await logIn(url);
  await boss('vx-config-save-dict', { typeId: 606, codeName: '新品牌', hashKey: '1' });
  await hear('"KZMessageSyncTableData","body":{"val":"sc_dict"}');
  // Forgets what was heard so far. Otherwise the next wait could be satisfied by older news.
  heard = '';
  // How many bills wait stands beside each till's own.
  await boss('vx-rofa-saveBill', { isPend: 1, main: { hashKey: 'aside' }, details: [] });
  await hear('KZMessageQuilloIndexUpdate');
  heard = '';
  // Whose stock somebody corrects stands in its list of goods.
  const [style] = (await boss('vx-dres-spu-list', { pageSize: 1 })).data.rows;
  // `parseInt` stops at the first comma, so a list such as "3,5" gives its first id, 3.
  const [colorId, sizeId] = [style.colorIds, style.sizeIds].map((ids) => Number.parseInt(ids, 10));
  const billDetails = [{ tenantSpuId: style.id, colorId, sizeId, commitNum: 77 }];
  await boss('vx-dres-adjustInv', { hashKey: 'correction', billDetails });
  await hear('KZMessageQuilloIndexUpdate');

  // The account is still logged in on the first device, so only `force` lets the second one in,
  // and the first has to hear of it.
  const next = await logIn(url, oneDevice, true);
  // The new session's id is fetched in order to prove that the device that was put out never hears
  // it.
  const { sessionId } = (await next('vx-mdm-session-valid')).data.sessionBean;
  await hear('KZMessageLoginInOtherDevice');
  expect(heard).toContain('newLoginTime');
  expect(heard).not.toContain(sessionId);
  heard = '';
  await boss('vx-config-save-dict', { typeId: 606, codeName: '另一品牌', hashKey: '2' });
  await server.close();
  vi.useRealTimers();
  // The next read has to be the end already: a stream left open would keep `close` waiting, and
  // nothing of the last change may come before it.
  expect((await reader?.read())?.done).toBe(true);
});

test('one address gives the application, its data and its pictures', async () => {
  const server = await startServer({ port: 0, dbFile, staticDir, testControl: true });
  const url = `http://localhost:${server.port}`;
  const ask = await logIn(url);

  // A path that is no file gets the application's page, so that the application can open at any of
  // its own paths.
  const page = await fetch(`${url}/some/page`);
  expect(await page.text()).toBe('<p>shop</p>');
  // Opener and embedder policy together isolate the page from other origins, and the third header
  // lets only pages of the same origin put it into a frame.
  expect(page.headers.get('cross-origin-opener-policy')).toBe('same-origin');
  expect(page.headers.get('cross-origin-embedder-policy')).toBe('require-corp');
  expect(page.headers.get('content-security-policy')).toBe("frame-ancestors 'self'");
  const script = await fetch(`${url}/app.js`, { headers: { 'accept-encoding': 'gzip' } });
  expect(script.headers.get('content-encoding')).toBe('gzip');
  expect((await script.text()).length).toBe(5002);
  // With the slash encoded, `fetch` doesn't resolve the two dots itself, and the path reaches the
  // server as it is written.
  expect((await fetch(`${url}/..%2fsecret.txt`)).status).toBe(404);

  const upload = new FormData();
  upload.append('file', new Blob(['picture'], { type: 'image/png' }), 'a.png');
  const send = async (): Promise<Form> =>
    (await fetch(`${url}/doc/v2/upload.do`, { method: 'POST', body: upload })).json();
  expect((await send()).msg).toContain('会话已失效');
  // The session is appended after the file, so in the body it comes second. For the film further
  // down the order is reversed; both have to work.
  upload.append('sessionId', (await ask('vx-mdm-session-valid')).data.sessionBean.sessionId);
  const { data } = await send();
  upload.set('file', new Blob(['<script>'], { type: 'text/html' }), 'a.html');
  expect((await send()).msg).toContain('图片和视频');
  const urlsOf = async (id: string) => {
    const found = await fetch(`${url}/doc/batchMultiUrls.do?ids=${id}`);
    return ((await found.json()) as Form).data[id];
  };
  // Random bytes differ everywhere and can't be compressed, so a lost, doubled or swapped part of
  // the film would show in the comparison.
  const film = randomBytes(3_000_000);
  upload.delete('file');
  upload.append('file', new Blob([film], { type: 'video/mp4' }), 'a.mp4');
  const { h120: shown } = (await urlsOf((await send()).data.val))[0];
  const played = await fetch(shown[0]);
  expect(played.headers.get('content-type')).toBe('video/mp4');
  expect(Buffer.from(await played.arrayBuffer()).equals(film)).toBe(true);
  const [{ h120 }] = await urlsOf(data.val);
  expect(await (await fetch(h120[0])).text()).toBe('picture');

  const columns = ['name', 'num'].map((field) => ({ field, title: field }));
  const table = {
    title: '库存',
    columns,
    rows: [
      { name: '=1+1, "大衣"', num: -2 },
      { name: '0007', num: 1 },
      { name: '10-12', num: 1 },
      { name: '1.10', num: 1 },
    ],
  };
  // Made by hand for the calls that need no login. `origin` matters: the addresses of the saved
  // documents are built on it and have to lead back to this server.
  const session = { unitId: 1, shopId: 11, userId: 101, origin: url } as Session;
  const workbook = await fetch(saveTable(table, session));
  expect(workbook.headers.get('content-disposition')).toBe('attachment');
  // A text stays one, however much it looks like a number or a formula.
  expect(readWorkbook(new Uint8Array(await workbook.arrayBuffer())).map(String)).toEqual([
    '"name","num"',
    '"=1+1, &#34;大衣&#34;",-2',
    '"0007",1',
    '"10-12",1',
    '"1.10",1',
  ]);
  const paper = await (await fetch(savePdf(table, session))).text();
  // A PDF begins and ends with these marks, so a file that was cut off would be noticed without
  // reading its content.
  expect([paper.slice(0, 5), paper.trim().slice(-5)]).toEqual(['%PDF-', '%%EOF']);
  // An uploaded picture's id opens nothing under the address of documents.
  expect((await fetch(`${url}/file/${data.val}/a.png`)).status).toBe(404);

  const buyer = { unitId: 1, shopId: 11, origin: url } as Session;
  const [lastSale] = salesToBuyer({}, buyer);
  const [line] = lastSale.lines();
  // The seller is unit 3 and keeps the goods under ids of its own. The barcode is what both sides
  // share.
  const [sku] = records('dres_style_detail', { barcode: line.barcode }, { ...buyer, unitId: 3 });
  const body = new URLSearchParams({ deed: 'sell', sku: String(sku.id), num: '4' });
  const sold = await fetch(`${url}${wholesalerPath}`, { method: 'POST', body });
  const [newest] = salesToBuyer({ from: dateText() }, buyer);
  const sales = await sold.text();
  expect(sales).toContain(newest.billNo);
  // Dates written as year, month and day sort correctly as text, so the reversed ascending list
  // has to equal the list shown: newest first.
  const days = Array.from(sales.matchAll(/<tr><td>(\d{4}-\d\d-\d\d)/g), ([, day]) => day);
  expect(days).toEqual(days.toSorted().reverse());
  expect(newest.lines()).toMatchObject([{ num: 4, dresCode: line.dresCode }]);
  await fetch(`${url}/web/wholesaler?key=guessed`, { method: 'POST', body });
  // With a guessed key nothing may be sold, so the newest sale is still the one from before.
  expect(salesToBuyer({}, buyer)[0].id).toBe(newest.id);

  // The refusal is good for one call: the first is refused, the second answered, and both are
  // counted, which makes two.
  testControl.set('vx-rofa-hasTodo', { refuse: 'not now', times: 1 });
  expect((await ask('vx-rofa-hasTodo')).msg).toBe('not now');
  expect((await ask('vx-rofa-hasTodo')).code).toBe(0);
  expect(testControl.calls('vx-rofa-hasTodo')).toHaveLength(2);
  testControl.set('vx-rofa-hasTodo', { drop: 'after' });
  await expect(ask('vx-rofa-hasTodo')).rejects.toThrow();
  await server.close();
});

test('no other web site uses or reads the shop or its pages, and a wrong address is no fault', async () => {
  const server = await startServer({ port: 0, dbFile });
  const url = `http://localhost:${server.port}`;
  const ask = (path: string, headers: Record<string, string>, method = 'GET') =>
    new Promise<number | undefined>((resolve, reject) => {
      // `node:http` sends Host and Origin just as they are given, and these cases turn on exactly
      // those two. The body is drained unread, so that the connection is freed.
      request(`${url}${path}`, { method, headers }, (response) => {
        response.resume();
        resolve(response.statusCode);
      })
        .on('error', reject)
        .end();
    });
  const host = `localhost:${server.port}`;
  expect(await ask('/web/devices', { host, origin: url }, 'POST')).toBe(200);
  expect(await ask('/web/devices', { host, origin: 'http://elsewhere.test' }, 'POST')).toBe(403);
  // Browsers send the word "null" as the origin of a page that has none to name, such as one in a
  // sandboxed frame. It counts as foreign.
  expect(await ask('/web/devices', { host, origin: 'null' }, 'POST')).toBe(403);
  // No Origin is sent here, so the Host alone has to give it away: a foreign name may be made to
  // lead to this computer.
  expect(await ask('/web/paper', { host: `elsewhere.test:${server.port}` })).toBe(403);
  expect(await ask(wholesalerPath, { host: `127.0.0.1:${server.port}` })).toBe(200);
  // For the calls of the application another port of the same computer is no foreign site.
  expect(await ask('/api.do', { host, origin: 'http://127.0.0.1:8081' }, 'POST')).toBe(200);
  expect(await ask('/api.do', { host, origin: 'http://elsewhere.test' }, 'POST')).toBe(403);
  const told = vi.spyOn(console, 'error').mockReturnValue();
  // An escape that can't be decoded, a zero byte, and a name longer than file systems take: each
  // has to be answered as the asker's mistake.
  for (const path of ['/%zz', '/a%00', `/${'a'.repeat(5_000)}`]) {
    // The shortened path is compared along with the status only so that a failure tells which path
    // it was.
    expect([path.slice(0, 9), await ask(path, { host })]).toEqual([path.slice(0, 9), 400]);
  }
  expect(await ask('/', { host: 'no host' })).toBe(400);
  // Four bad requests leave just two texts in the log, so a stranger can't fill it with them.
  expect(told.mock.calls.flat()).toEqual([
    expect.stringMatching(/^A request from/),
    expect.any(String),
  ]);
  told.mockRestore();
  await server.close();
});

// The word "Mobile" alone doesn't decide: the iPad sends it, too, and still counts as a device
// that several people may use. Only the two phones are taken for somebody's own.
test.each([
  ['a phone', 'Android 14; Pixel 7) AppleWebKit/537.36 Chrome/126.0 Mobile Safari/537.36', true],
  ['an iPhone', 'iPhone; CPU iPhone OS 17_5 like Mac OS X) Version/17.5 Mobile/15E148', true],
  ['a tablet', 'Android 14; SM-X710) AppleWebKit/537.36 Chrome/126.0 Safari/537.36', false],
  ['an iPad', 'iPad; CPU OS 17_5 like Mac OS X) Mobile/15E148 MicroMessenger/8.0', false],
  ['a computer', 'Windows NT 10.0; Win64; x64) AppleWebKit/537.36 Chrome/126.0', false],
])(
  '%s of the shop’s or a customer’s own knows him again, or doesn’t',
  async (_name, device, isOwn) => {
    const server = await startServer({ port: 0, dbFile });
    const own = { userName: '常客', mobile: '13912340041', vipId: 41, cardNo: 'K41' };
    const customer = insert('sc_user_cust', own, { unitId: 1, shopId: 11 } as Session);
    // The customer's cookie stands behind another one, so it has to be found by its name and not
    // by its place.
    const headers = {
      'user-agent': `Mozilla/5.0 (${device}`,
      cookie: `theme=dark; customer1=${ownToken(customer)}`,
    };
    const address = `http://localhost:${server.port}${memberCardAddress(11)}`;
    const response = await fetch(address, { headers });
    const page = await response.text();
    expect([page.includes('K41'), page.includes('收藏此页面')]).toEqual([isOwn, isOwn]);
    // A phone gets its cookie anew with each visit, hidden from scripts and limited to the pages
    // under `/web`. A shared device gets none.
    const kept = isOwn
      ? [
          expect.stringMatching(
            /^customer1=[^;]+; Path=\/web; Max-Age=\d+; HttpOnly; SameSite=Lax$/,
          ),
        ]
      : [];
    expect(response.headers.getSetCookie()).toEqual(kept);
    await server.close();
  },
);

test('no other web site reads an open shop either', async () => {
  const server = await startServer({ port: 0, dbFile, isOpen: true });
  const send = async (from: string, host = 'shop.home') => {
    const headers = { host: `${host}:${server.port}`, ...(from && { origin: from }) };
    const asked = request({ port: server.port, path: '/api.do', method: 'POST', headers });
    const [response] = await once(asked.end(), 'response');
    response.resume();
    return response.statusCode;
  };
  expect(await send('')).toBe(200);
  // The port differs and the name is the same: that is enough to count as the shop's own.
  expect(await send('http://shop.home:8081')).toBe(200);
  expect(await send('http://elsewhere.test')).toBe(403);
  await server.close();
});

test('other devices of the network reach an open shop behind an encrypted address', async () => {
  // The network address is given, not looked up, so that the links below are the same on every
  // computer.
  const open = { port: 0, dbFile, staticDir, isOpen: true, networkAddress: '192.168.1.20' };
  const server = await startServer(open);
  const read = () =>
    new Promise<string>((resolve, reject) => {
      // No authority that Node knows vouches for this certificate, so the check is off, and the
      // name in it is compared instead.
      const options = { port: server.securePort, rejectUnauthorized: false };
      requestSecurely(options, (response) => {
        const { subject } = (response.socket as TLSSocket).getPeerCertificate();
        response.on('data', (text) => resolve(`${subject.CN} ${text}`));
      })
        .on('error', reject)
        .end();
    });
  expect(await read()).toBe('Quillo <p>shop</p>');
  const ask = await logIn(`http://localhost:${server.port}`);
  const { data } = await ask('vx-rofa-coupon-shareUrl', { shareId: 'a' });
  // The coupon's link uses the plain port, while the code for connecting shops, below, has to use
  // the encrypted one.
  expect(data.val).toBe(`http://192.168.1.20:${server.port}/web/coupon?shareId=a`);
  const chain = { chainUniCode: 'QL1004', joinedFlag: 1 };
  const [{ connectCode }] = (await ask('vx-rofa-chain-shop-list', chain)).data.rows;
  expect(connectCode).toContain(`https://192.168.1.20:${server.securePort}/parsing/index?`);
  await server.close();
});

test('nobody waits for a form with millions of fields, nor for a large one of somebody without a login', async () => {
  const server = await startServer({ port: 0, dbFile });
  const url = `http://localhost:${server.port}`;
  const ask = await logIn(url);
  const { sessionId } = (await ask('vx-mdm-session-valid')).data.sessionBean;
  // The server runs in this process, so its work is counted here. Processor time is measured, not
  // the clock, because waiting is no fault.
  const begun = process.cpuUsage();
  const send = (body: string, path = '/api.do') => fetch(`${url}${path}`, { method: 'POST', body });
  // Only 3 MB, but 1.5 million fields: the number of fields has to be limited apart from the size.
  const flood = await send(`sessionId=${sessionId}${'&a'.repeat(1_500_000)}`);
  expect(flood.status).toBe(500);
  // Put into a text, an array joins its entries with commas, so the braces around it make one
  // valid JSON object with a million names.
  const names = Array.from({ length: 1_000_000 }, (_, index) => `"name${index}":1`);
  const form = `apiKey=vx-mdm-session-valid&jsonParam={${names}}`;
  // Without a session, and with an invented one, the answer is the same: the form is refused for
  // its sender.
  for (const body of [form, `sessionId=guessed&${form}`]) {
    expect(await (await send(body)).json()).toMatchObject({ msg: '会话已失效，请重新登录' });
  }
  expect((await ask('vx-rofa-hasTodo')).code).toBe(0);
  // In microseconds: five seconds for the flood, both large forms and the ordinary calls so far.
  expect(process.cpuUsage(begun).user).toBeLessThan(5_000_000);
  const large = `sessionId=${sessionId}&apiKey=vx-rofa-hasTodo&a=${'a'.repeat(5_000_000)}`;
  expect((await (await send(large)).json()).msg).toBe('提交的内容过多，请分批操作');
  // 100,000 characters are within what somebody logged in may send, 5 million above are not. This
  // keeps the limit from being drawn too tightly.
  const known = await send(
    `sessionId=${sessionId}&apiKey=vx-rofa-hasTodo&a=${'a'.repeat(100_000)}`,
  );
  expect(await known.json()).toMatchObject({ code: 0 });

  const photo = new FormData();
  photo.append('sessionId', sessionId);
  photo.append('file', new Blob(['a'.repeat(100_000)], { type: 'image/png' }), 'a.png');
  const sent = await fetch(`${url}/doc/v2/upload.do`, { method: 'POST', body: photo });
  expect(await sent.json()).toMatchObject({ code: 0 });
  await server.close();
});

test('a till doesn’t wait for all that somebody without a login asks', async () => {
  const server = await startServer({ port: 0, dbFile });
  const url = `http://localhost:${server.port}`;
  const ask = await logIn(url);
  const names = Array.from({ length: 4_000 }, (_, index) => `"name${index}":1`);
  const body = `apiKey=vx-mdm-session-valid&jsonParam={${names}}`;
  let answered = 0;
  // All 100 requests start at once and nobody waits for them yet, so they are under way when the
  // till asks.
  const flood = Array.from({ length: 100 }, async () => {
    await (await fetch(`${url}/api.do`, { method: 'POST', body })).json();
    answered += 1;
  });
  expect((await ask('vx-rofa-hasTodo')).code).toBe(0);
  // The till has to be answered before half of the strangers are; a plain queue would have put it
  // behind all 100.
  expect(answered).toBeLessThan(50);
  // The rest has to be finished before the server closes, or these requests would fail after the
  // test.
  await Promise.all(flood);
  await server.close();
});

test('whoever works at the same address as a stranger works on', async () => {
  const server = await startServer({ port: 0, dbFile });
  // The same address as the bare connections below, and not its name, so that both really count as
  // one asker.
  const ask = await logIn(`http://127.0.0.1:${server.port}`);
  expect((await ask('vx-rofa-hasTodo')).code).toBe(0);
  for (let time = 0; time < 12; time += 1) {
    const socket = connect(server.port, '127.0.0.1');
    socket.on('error', () => undefined).resume();
    // Twenty requests are written at once without waiting for an answer, on twelve connections:
    // 240 in all.
    socket.write('GET /web/coupon HTTP/1.1\r\nHost: localhost\r\n\r\n'.repeat(20));
    // Waits for the connection to end, which this side never asks for.
    await once(socket, 'close');
  }
  expect((await ask('vx-rofa-hasTodo')).code).toBe(0);
  await server.close();
});

test('a message that is too long doesn’t end the program on the PC, and is written down', async () => {
  const written = vi.spyOn(console, 'error').mockReturnValue();
  const program = await startPrintProgram(0);
  const line = new WebSocket(`ws://127.0.0.1:${program.port}`);
  await once(line, 'open');
  // Without a listener an error on the line would end the test run. The message has 2 MB, more
  // than the program takes.
  line.on('error', () => undefined).send(Buffer.alloc(2 * 1024 * 1024));
  await once(line, 'close');
  expect(written.mock.calls.join()).toContain('Max payload size exceeded');
  written.mockRestore();
  await program.close();
});

test('nobody fills the memory over a scanner’s line without logging in to it', async () => {
  const server = await startServer({ port: 0, dbFile });
  const line = new WebSocket(`ws://localhost:${server.port}/mqtt`, 'mqtt');
  await once(line, 'open');
  const begun = Date.now();
  // A login that names itself 256 MB long.
  line.send(Buffer.from([0x10, 0xff, 0xff, 0xff, 0x7f]));
  // 10 MB of the 256 announced: the server has to hang up long before the message is complete, not
  // collect what comes.
  for (let part = 0; part < 10; part += 1) line.send(Buffer.alloc(1024 * 1024));
  await once(line, 'close');
  expect(Date.now() - begun).toBeLessThan(20_000);
  await server.close();
});

test('the drawings of the demonstration shop come as photos, which phones show', async () => {
  const server = await startServer({ port: 0, dbFile });
  for (const id of ['goods-dress-b6a2cc', 'card-b98d62', 'ticket-11']) {
    const response = await fetch(`http://localhost:${server.port}/doc/stream/${id}!w100`);
    expect(response.headers.get('content-type')).toBe('image/png');
    const photo = Buffer.from(await response.arrayBuffer());
    // In a PNG the letters of its name are bytes 1 to 3, and the width is a number of four bytes
    // from byte 16 on. The photo has to be at least 640 wide, although the path ends in `!w100`.
    const [name, width] = [photo.toString('latin1', 1, 4), photo.readUInt32BE(16)];
    expect([name, width >= 640]).toEqual(['PNG', true]);
  }
  await server.close();
});

test('goods don’t wait for the pictures that somebody asks for', async () => {
  const server = await startServer({ port: 0, dbFile });
  const url = `http://localhost:${server.port}`;
  const ask = await logIn(url);
  let drawn = 0;
  // A hundred different colours, from 000000 to 000099, so that no drawing can be answered with
  // one made before.
  const drawings = Array.from({ length: 100 }, async (_, color) => {
    await (await fetch(`${url}/doc/stream/card-${String(color).padStart(6, '0')}`)).arrayBuffer();
    drawn += 1;
  });
  expect((await ask('vx-syncdata', { table: 'dres_style_detail' })).code).toBe(0);
  // Fewer than half of the drawings may be ready when the goods arrive; otherwise the till has
  // waited for them.
  expect(drawn).toBeLessThan(50);
  await Promise.all(drawings);
  await server.close();
});

test('a phone’s player gets a film in the parts that it asks for', async () => {
  const server = await startServer({ port: 0, dbFile });
  const ask = (name: string, range?: string) =>
    fetch(`http://localhost:${server.port}/web/helpCenter/${name}`, {
      headers: range ? { range } : {},
    });
  const whole = new Uint8Array(await (await ask('scanner.mp4')).arrayBuffer());
  for (const [range, part] of [
    ['bytes=0-1', whole.slice(0, 2)],
    [`bytes=${whole.length - 3}-`, whole.slice(-3)],
  ] as const) {
    // Both ends of a range are included, so 0-1 means two bytes. A range without an end runs to
    // the last byte: from length minus 3 that makes three. Status 206 says that it is a part.
    const answer = await ask('scanner.mp4', range);
    expect([answer.status, new Uint8Array(await answer.arrayBuffer())]).toEqual([206, part]);
  }
  expect((await ask('scanner.jpg')).headers.get('content-type')).toBe('image/jpeg');
  await server.close();
});

test('pages speak English to a visitor who reads no Chinese, and show papers as they were printed', async () => {
  const server = await startServer({ port: 0, dbFile });
  const read = async (path: string, languages: string) => {
    const headers = { 'accept-language': languages };
    const response = await fetch(`http://localhost:${server.port}${path}`, { headers });
    // Scripts, styles, drawings and the entries of selection lists may hold Chinese for any
    // visitor, so they are cut out before the text is judged.
    return (await response.text()).replace(/<(script|style|svg|option)\b[\s\S]*?<\/\1>/g, '');
  };
  const HAN = /[\u4e00-\u9fff]/;
  try {
    for (const path of [
      '/web/helpCenter',
      '/web/helpCenter/device',
      '/web/agreement/WqServiceAgreement.html',
      '/web/service',
      '/web/vip/order',
      '/web/attendance',
      '/web/purchase',
      '/web/aiFitting',
      '/web/goods',
      '/web/coupon',
      '/web/eTicket',
      '/web/memberCard',
      '/web/vip',
      '/web/smsPay',
      '/web/openOnlinePayDesc',
      '/web/jump/wxCardDesc',
      '/web/wallet',
      '/web/payAgreement',
      '/web/sampleCards',
      '/web/bankSign',
      '/web/nowhere',
      '/web/topUp',
      wholesalerPath,
      devicesPath,
      paperPath,
      newStickersPath,
      '/web/amkt/vxtag/link',
    ]) {
      expect(await read(path, 'zh-CN,zh;q=0.9'), path).toMatch(HAN);
      // The first language is one that the pages don't offer, so the second, English, has to be
      // taken, not Chinese. `soft` lets the loop go on, so one run names all the pages that fail.
      expect.soft(await read(path, 'ka-GE,en;q=0.9'), path).not.toMatch(HAN);
    }
    // Where a login leads whose number nobody knows.
    const help = await read('/web/quilloH5/qk-webview/prod/index.html', 'en');
    expect(help).toContain('Owner: 13800000001');
    keepPaper('电脑打印', '销售');
    // Asked without `read`, which would cut out the very drawing that is looked for.
    const papers = await fetch(`http://localhost:${server.port}${paperPath}`, {
      headers: { 'accept-language': 'en' },
    });
    // The words around the paper are translated, but the paper itself stays as printed: its
    // Chinese title has to be there still.
    expect(await papers.text()).toMatch(/Computer · [\s\S]*<svg[\s\S]*销/);
  } finally {
    // Closes the server even if a page fails, so that it doesn't run on beside those of later
    // tests.
    await server.close();
  }
});

test('in a page runs only what it brings itself, whatever a bank or a person has written', async () => {
  const server = await startServer({ port: 0, dbFile });
  const url = `http://localhost:${server.port}`;
  try {
    const ask = await logIn(url, account, true);
    const session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
    // If this text were put into the page as it is, the picture would fail to load and its handler
    // would run.
    const reason = '照片<img src=x onerror=alert(1)>模糊';
    insert('merchant', { state: FlagCode.Failed, shopIds: [], subMchData: {}, reason }, session);
    const { data } = await ask('vx-mdm-merchant-getWalletParams');
    for (const path of [
      `/web/merchantPage?page=merchant&token=${data.mockToken}`,
      '/web/merchant',
      '/web/openOnlinePayDesc',
      '/web/service',
      '/web/helpCenter/device',
      '/web/sampleCards',
      '/web/amkt/portal',
      wholesalerPath,
    ]) {
      const response = await fetch(url + path);
      const page = await response.text();
      const policy = response.headers.get('content-security-policy') ?? '';
      const [, nonce] = /script-src 'nonce-(.+?)'/.exec(policy) ?? [];
      const scripts = page.match(/<script[^>]*>/g) ?? [];
      // As sets, all script tags have to be the same one, with the nonce of this very answer and
      // nothing else. A page without any script would fail as well.
      expect(new Set(scripts), path).toEqual(new Set([`<script nonce="${nonce}">`]));
      // A handler inside a tag would need no script element, so it is looked for separately.
      expect(page, path).not.toMatch(/<[^>]+ on[a-z]+=/);
      // The reason has to be shown on this page; without that, the checks above would prove
      // nothing about its markup.
      if (path.includes('token=')) expect(page).toContain('模糊');
    }
  } finally {
    await server.close();
  }
});
