/*
 * Runs NetClient against a real HTTP server on this machine, so that encoding, status codes,
 * broken connections and time-outs pass through the real fetch. Each test sets answer to the
 * server's behaviour, sends a request and then looks at received, which logs what arrived. The
 * client's settings are module state that outlives a test: beforeEach puts back the address and
 * the server list, while common fields stay as set.
 */
import { createServer, type IncomingMessage, type ServerResponse as Reply } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { crashReport } from '../platform/crashReport';
import type { KZError } from './KZError';
import { NetClient } from './NetClient';
import { sdnSvc } from './sdnSvc';

type Received = { url: string; body: string; accept?: string };

let received: Received[] = [];
let answer: (reply: Reply, request: IncomingMessage) => void;

const json =
  (body: unknown, status = 200) =>
  (reply: Reply) => {
    reply.writeHead(status, { 'Content-Type': 'application/json' }).end(JSON.stringify(body));
  };
/**
 * Leaves the request open, so that it ends by a time-out or a cancel.
 */
const never = () => undefined;
/**
 * Closes the connection without a reply, which makes fetch reject.
 */
const hangUp = (reply: Reply) => void reply.destroy();

const server = createServer(async (request, reply) => {
  let body = '';
  for await (const chunk of request) body += chunk;
  // Logged before the answer, so requests that never get one are counted too.
  received.push({ url: request.url ?? '', body, accept: request.headers.accept });
  answer(reply, request);
});
let url = '';

beforeAll(async () => {
  // Port 0 lets the system pick a free port, which is read back below.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});
beforeEach(() => {
  received = [];
  NetClient.setBaseUrl(url);
  // With one server in the list, a switch after a failure comes back to the same address: (0 + 1)
  // % 1 is 0.
  NetClient.setRequestConfig({ serverList: [url] });
});
afterAll(() => {
  // Requests left open by never would otherwise keep the server from closing.
  server.closeAllConnections();
  server.close();
});

/**
 * Turns the expected rejection into a value to examine; a success fails the test.
 */
const failure = (request: Promise<unknown>) =>
  request.then(
    () => expect.unreachable('the request succeeded'),
    (error: KZError) => error,
  );
const form = () => Object.fromEntries(new URLSearchParams(received[0].body));

test('a form carries records and null as JSON, and the common fields under its own', async () => {
  answer = json({ code: 0, data: { val: 1 } });
  NetClient.setCommonParams({ sessionId: 's1', productCode: 'p' });
  // The empty sessionId must win over the common 's1', and the undefined field further down must
  // vanish from the form.
  const params = { apiKey: 'vx', sessionId: '', jsonParam: { a: ['衣'] }, none: null, on: true };
  const response = await NetClient.post('/api.do?x=1', {
    ...params,
    missing: undefined,
    urlParams: { id: 5 },
  });
  expect(response).toEqual({ code: 0, data: { val: 1 } });
  expect(received[0].url).toBe('/api.do?x=1&id=5');
  expect(received[0].accept).toMatch(/^application\/json/);
  expect(form()).toEqual({
    apiKey: 'vx',
    sessionId: '',
    productCode: 'p',
    language: 'zh-cn',
    jsonParam: '{"a":["衣"]}',
    none: 'null',
    on: 'true',
  });
});

test('a record is in use whether the server says 1 or "1"; other texts stay', async () => {
  // The code stays '1' and the top-level flag stays too: numbers are expected just for the flag of
  // a record that has an id.
  const main = { id: 5, flag: '1', code: '1' };
  answer = json({ code: 0, data: { flag: '1', main, rows: [{ id: '6', flag: '-1' }, null] } });
  const { data } = await NetClient.post('/api.do', {});
  expect(data).toEqual({
    flag: '1',
    main: { id: 5, flag: 1, code: '1' },
    rows: [{ id: '6', flag: -1 }, null],
  });
});

test('a JSON request and a GET are sent as such', async () => {
  answer = json({ data: {} });
  const httpHeader = { 'Content-Type': 'application/json' };
  await NetClient.postFullUrl(`${url}/md.do`, { a: { b: 1 } }, { httpHeader });
  // A partial match, because the common fields are sent along.
  expect(JSON.parse(received[0].body)).toMatchObject({ a: { b: 1 } });
  await NetClient.get('doc/batchMultiUrls.do', { ids: '1,2' });
  // The exact address shows that a GET carries no common fields, and that the missing slash before
  // the path is added.
  expect(received[1].url).toBe('/doc/batchMultiUrls.do?ids=1%2C2');
});

test.each([
  [
    'a refusal is never repeated',
    json({ code: -5, msg: '已停用', subCode: -1 }),
    'BusinessError',
    1,
  ],
  ['a failing status', json({}, 502), 'HttpError', 3],
  ['a page in place of an answer', (reply: Reply) => reply.end('<html>'), 'HttpError', 3],
  ['a proxy whose server breaks down', (reply: Reply) => reply.end(), 'HttpError', 3],
  ['a silent server', never, 'TimeOut', 3],
  ['a broken connection', hangUp, 'UnknownError', 3],
])('%s', async (_reason, behaviour, type, sent) => {
  answer = behaviour;
  // Only a silent server is waited for in vain; a busy machine may take long for all else.
  const timeout = behaviour === never ? 100 : 60_000;
  // Two repeats allow three sendings, the number in the rows of failures that are repeated.
  const error = await failure(NetClient.post('/api.do', {}, { timeout, repeatTimes: 2 }));
  expect(error.type).toBe(type);
  expect(received).toHaveLength(sent);
});

test('errors say what the user needs and never hold what was sent', async () => {
  const secrets = { sessionId: 'secret-session', password: 'secret-password' };
  answer = json({ code: -610, msg: '账号已在其他设备登录' });
  const refused = await failure(NetClient.post('/api.do', secrets));
  expect(refused).toMatchObject({ errorCode: -610, message: '账号已在其他设备登录' });
  expect(refused.extErrorInfo?.msg).toBe('账号已在其他设备登录');

  answer = json('down', 503);
  const failed = await failure(NetClient.post('/api.do', secrets));
  expect(failed.message).toMatch(/\(503\)$/);
  // The message isn't enumerable and so isn't in this text; type, code and the server's answer
  // are.
  const everything = ({ ...error }: KZError) => JSON.stringify(error);
  expect(everything(refused) + everything(failed)).not.toContain('secret');
  expect(JSON.stringify(crashReport.reports)).not.toContain('secret');
});

test('a write is sent once unless its caller asks for repeats', async () => {
  answer = hangUp;
  const { message } = await failure(NetClient.post('/api.do', {}));
  // No repeatTimes is given here, so the client's default of 0 applies.
  expect([message, received.length]).toEqual(['网络连接错误:连不上服务器', 1]);
});

test('cancelled requests are no time-outs and are not sent again', async () => {
  answer = never;
  const controller = new AbortController();
  const options = { timeout: 5000, repeatTimes: 3 };
  const byCaller = failure(NetClient.post('/api.do', {}, { ...options, cancelHandle: controller }));
  const byLogout = failure(NetClient.post('/api.do', {}, options));
  // Both requests must have reached the server before the abort, or the count at the end would
  // prove nothing.
  await expect.poll(() => received.length).toBe(2);
  controller.abort();
  expect(await byCaller).toMatchObject({ type: 'cancelRequest', message: 'cancel request' });
  NetClient.cancelAllRequest();
  expect((await byLogout).type).toBe('cancelRequest');
  // Still two, although three repeats were allowed.
  expect(received).toHaveLength(2);

  // Cancelling ends what is under way and doesn't block later requests.
  answer = json({ code: 0 });
  expect(await NetClient.post('/api.do', {})).toEqual({ code: 0 });
});

test('a broken line is left, and the repeat goes to the next one', async () => {
  answer = json({ code: 0 });
  const broken = 'http://127.0.0.1:9/';
  // Domain and ip of one line count as two addresses. Both end in a slash, which must not be
  // doubled before the path.
  sdnSvc.setLinesByCode([{ domain: broken, ip: `${url}/` }], 'base');
  await NetClient.post('/api.do', {}, { repeatTimes: 1 });
  expect(sdnSvc.getCurrentUseLineByCode('base')).toBe(`${url}/`);
  // Looks for the path among all requests, since checks of the lines may reach this server as
  // well.
  expect(received.map((request) => request.url)).toContain('/api.do');
});

test('a lost line is no crash: one in twenty is reported, whatever the language says of it', async () => {
  answer = hangUp;
  const capture = vi.spyOn(crashReport, 'captureException');
  // The two values stand on either side of the limit: 0.05 is not reported, 0.049 is.
  const random = vi.spyOn(Math, 'random').mockReturnValueOnce(0.05).mockReturnValueOnce(0.049);
  await failure(NetClient.post('/api.do', {}));
  expect(capture).not.toHaveBeenCalled();
  await failure(NetClient.post('/api.do', {}));
  expect(capture).toHaveBeenCalledOnce();
  for (const spy of [capture, random]) spy.mockRestore();
});
