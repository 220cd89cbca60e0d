/*
 * Runs the server on a database in memory beside a small HTTP service in the same process that
 * plays the text service, and checks what the server asks of it and what callers get back. A call
 * goes through send or ask to /api.do; when the server then turns to the text service, the request
 * is recorded in asked and its response handed to the current answer function. A test therefore
 * sets answer before it triggers a question. asked is emptied after each test, but server,
 * database and session are shared, so texts saved by one test stay for the next.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { json } from 'node:stream/consumers';
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import type { Form } from './core/people/session';
import { demoLogins } from './demo/seed';
import { startServer } from './main';

const KEY = 'secret-key';
const asked: { key?: string; model: string; messages: { role: string; content: string }[] }[] = [];

const say = (response: ServerResponse, content: string) =>
  response.end(JSON.stringify({ choices: [{ message: { role: 'assistant', content } }] }));

/** What the played service does with a question. */
let answer: (response: ServerResponse, question: string) => void;
const service = createServer(async (request: IncomingMessage, response) => {
  const body = (await json(request)) as (typeof asked)[number];
  // The question is recorded before answer runs, so a test can wait for asked to grow even when no
  // reply is ever written. key keeps the whole authorization header, with its "Bearer " in front.
  asked.push({ ...body, key: request.headers.authorization });
  answer(response, body.messages.at(-1)?.content ?? '');
});

let server: Awaited<ReturnType<typeof startServer>>;
let sessionId: string;

async function send(
  apiKey: string,
  jsonParam: unknown,
  fields: Form = {},
  options: RequestInit = {},
) {
  // fields come last, so a caller can add form fields such as hashKey, or replace the session.
  // jsonParam travels as JSON text inside the form.
  const form = { apiKey, sessionId, jsonParam: JSON.stringify(jsonParam), ...fields };
  const body = new URLSearchParams(form);
  return fetch(`http://localhost:${server.port}/api.do`, { method: 'POST', body, ...options });
}
const ask = async (apiKey: string, jsonParam: unknown = {}, fields: Form = {}): Promise<Form> =>
  (await send(apiKey, jsonParam, fields)).json() as Promise<Form>;

beforeAll(async () => {
  await new Promise<void>((resolve) => service.listen(0, '127.0.0.1', resolve));
  server = await startServer({ port: 0, dbFile: ':memory:' });
  const [{ account: mobile, password }] = demoLogins;
  sessionId = (await ask('vx-mdm-rofa-loginByPassword', { mobile, password })).data.sessionId;
  const { port } = service.address() as AddressInfo;
  // The address can be built only now, because port 0 lets the system pick a free port when the
  // service starts to listen. The server is already running by then, so the tests rely on these
  // variables being read after its start.
  vi.stubEnv('TEXT_SERVICE_URL', `http://127.0.0.1:${port}/chat`);
  vi.stubEnv('TEXT_SERVICE_KEY', KEY);
  vi.stubEnv('TEXT_SERVICE_MODEL', 'writer');
});
afterEach(() => {
  asked.length = 0;
  vi.restoreAllMocks();
});
afterAll(async () => {
  vi.unstubAllEnvs();
  await server.close();
  // close() alone waits for open connections, and one test leaves a question unanswered, so the
  // connections are ended first.
  service.closeAllConnections();
  service.close();
});

const twoGoods = async () =>
  (await ask('vx-syncdata', { table: 'dres_style', pageSize: 2 })).data.rows;
const describe = async (goods: Form[], language = 'zh-cn') =>
  ask('vx-dres-getAiDescribe', {}, { spuIds: goods.map(({ id }) => id).join(), language });

test('goods get their texts while the tills go on; what the service leaves out keeps its own', async () => {
  const [shirt, coat] = await twoGoods();
  await ask('vx-dres-saveAiIntelligentDesc', [{ id: coat.id, imgTxt: '手写的' }], { hashKey: '1' });
  // Replies are held back here until the test releases them. That keeps both questions open while
  // another call saves a text, which must succeed without waiting for the service.
  const waiting: (() => void)[] = [];
  answer = (response, question) =>
    waiting.push(() =>
      question.startsWith(shirt.name) ? say(response, '好穿\n透气') : response.writeHead(429).end(),
    );
  vi.spyOn(console, 'error').mockReturnValue();
  const described = describe([shirt, coat]);
  // Two open questions at once show that the goods are asked about side by side: asked one after
  // the other, the second would wait for a reply that isn't released yet.
  await vi.waitFor(() => expect(waiting).toHaveLength(2));
  const saved = await ask('vx-dres-saveAiIntelligentDesc', [{ id: shirt.id, imgTxt: '' }]);
  expect(saved.code).toBe(0);
  for (const go of waiting) go();
  expect((await described).data.rows).toMatchObject([
    { id: shirt.id, name: shirt.name, imgTxt: '好穿\n透气' },
    { id: coat.id, imgTxt: '手写的' },
  ]);
  expect(asked[0]).toMatchObject({ key: `Bearer ${KEY}`, model: 'writer' });
});

test('a text for customers comes as the application reads it, by what the shop says of itself', async () => {
  answer = (response) => say(response, '周末见');
  const earlier = [
    { role: 'user', content: '写一条' },
    { role: 'assistant', content: '你好' },
  ];
  const question = {
    kind: 'post',
    question: '短一点',
    messages: earlier,
    config: { tone: '亲切' },
  };
  const accept = { accept: 'text/event-stream' };
  const response = await send('vx-rofa-ai-shop-writeText', question, {}, { headers: accept });
  expect(response.headers.get('content-type')).toContain('event-stream');
  expect(await response.text()).toMatch(/data: {"text":"周末见"}\n\nevent: done\n/);
  const [task, ...talk] = asked[0].messages;
  expect(task.content).toContain('亲切');
  expect(talk).toEqual([...earlier, { role: 'user', content: '短一点' }]);
});

test('the assistant asks outside only what no report answers', async () => {
  answer = (response) => say(response, '多试试搭配');
  const answerTo = async (text: string) => {
    const talk = { conversationId: 'talk' };
    await ask('vx-assistant-send', { ...talk, text }, { hashKey: text });
    // waitFor repeats the callback until it stops throwing, so the expectation about the role is
    // the condition that is waited for.
    return vi.waitFor(async () => {
      const last = (await ask('vx-assistant-history', talk)).data.rows.at(-1);
      expect(last.role).toBe('assistant');
      return last.text;
    });
  };
  expect(await answerTo('本周销售怎么样？')).toContain('销售额');
  expect(asked).toEqual([]);
  expect(await answerTo('怎么卖得更多？')).toBe('多试试搭配');
  // The first question and its report were not sent outside when they arose, yet they come along
  // now as earlier talk, between the instruction and the new question.
  expect(asked[0].messages.map(({ role }) => role)).toEqual([
    'system',
    'user',
    'assistant',
    'user',
  ]);
  answer = (response) => response.destroy();
  const logged = vi.spyOn(console, 'error').mockReturnValue();
  expect(await answerTo('然后呢？')).toMatch(/没有回答.*\n\n- 本周销售/);
  expect(logged).toHaveBeenCalled();
});

// Each row is a reply that gives no usable text: a refusal whose body repeats the key, a page that
// isn't JSON, a blank text, and silence until the time limit.
test.each<[string, (response: ServerResponse) => void]>([
  ['refuses the key', (response) => response.writeHead(401).end(`Wrong key ${KEY}`)],
  ['sends a page', (response) => response.end('<html>')],
  ['says nothing', (response) => say(response, ' ')],
  ['never answers', () => undefined],
])('a service that %s is told as such, and its key isn’t', async (_what, answers) => {
  const logged = vi.spyOn(console, 'error').mockReturnValue();
  const goods = await twoGoods();
  // This signal has to be made before the spy replaces AbortSignal.timeout. Whoever asks for a
  // time limit afterwards gets this one, so the silent service costs half a second at most instead
  // of the real limit.
  const soon = AbortSignal.timeout(500);
  vi.spyOn(AbortSignal, 'timeout').mockReturnValue(soon);
  answer = answers;
  const reply = await describe(goods, 'en');
  expect(reply).toMatchObject({ code: -1, msg: expect.stringContaining("service didn't answer") });
  expect(logged).toHaveBeenCalled();
  expect(JSON.stringify([reply, logged.mock.calls])).not.toContain(KEY);
});

test('whoever goes before his text comes leaves nothing behind', async () => {
  const beats = vi.spyOn(globalThis, 'setInterval');
  let write = () => {};
  answer = (response) => {
    write = () => say(response, '周末见');
  };
  const [leaving, headers] = [new AbortController(), { accept: 'text/event-stream' }];
  const options = { headers, signal: leaving.signal };
  const text = send('vx-rofa-ai-shop-writeText', { question: '写一条' }, {}, options);
  // Leaving makes sense only once the question has reached the service; aborted earlier, the
  // request might not have got that far.
  await vi.waitFor(() => expect(asked).toHaveLength(1));
  leaving.abort();
  await expect(text).rejects.toThrow();
  // An ordinary call in between gives the server time to notice the closed connection before the
  // late text is written.
  await twoGoods();
  write();
  answer = (response) => say(response, '下一条');
  await ask('vx-rofa-ai-shop-writeText', { question: '再写一条' });
  expect(beats).not.toHaveBeenCalled();
});

test('a service that fails for a caller whose key nobody knows doesn’t end the server', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  answer = (response) => response.writeHead(500).end();
  const unknownKey = { spuIds: (await twoGoods())[0].id, _sec_keyVer: '1', _sec_token: '1' };
  // The same call is made twice, because the second can get a reply only if the server outlived
  // the failure behind the first.
  expect((await ask('vx-dres-getAiDescribe', {}, unknownKey)).code).toBe(-1);
  // The service answers after the refusal.
  expect((await ask('vx-dres-getAiDescribe', {}, unknownKey)).code).toBe(-1);
});

test('a key that can’t be sent stays out of the log too', async () => {
  const logged = vi.spyOn(console, 'error').mockReturnValue();
  // A line break isn't allowed in a header value, so the request fails before it is sent, with an
  // error that may quote the value.
  vi.stubEnv('TEXT_SERVICE_KEY', `${KEY}\n2`);
  const reply = await describe(await twoGoods());
  // Put back by hand, since afterEach restores mocks but not stubbed variables.
  vi.stubEnv('TEXT_SERVICE_KEY', KEY);
  expect(reply.code).toBe(-1);
  expect(JSON.stringify([reply, logged.mock.calls])).not.toContain(KEY);
});

test('customers who read what a sticker proposes ask nobody to write anything', async () => {
  const [sticker] = (await ask('vx-rofa-touchSticker-list')).data.rows as Form[];
  const post = { type: 'moments', title: '发朋友圈', suggestions: ['周末去逛了逛', '大衣真好看'] };
  const { code } = sticker;
  await ask('vx-rofa-touchSticker-saveFuncs', { code, added: [post] });
  const shopInfo = { shopName: '木子', shopAddr: '人民路', shopCategory: '女装' };
  expect(
    (await ask('vx-rofa-touchSticker-saveFunc', { code, func: { ...post, shopInfo } })).code,
  ).toBe(0);
  answer = (response) => say(response, '');
  const address = `http://localhost:${server.port}/web/amkt/vxtag/link?code=${code}`;
  for (const page of await Promise.all(Array.from({ length: 100 }, () => fetch(address)))) {
    expect(await page.text()).toContain('大衣真好看');
  }
  expect(asked).toEqual([]);
});
