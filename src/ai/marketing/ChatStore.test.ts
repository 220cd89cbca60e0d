/*
 * Runs the two stores against a played text service and a test shop. The mocked fetch of expo
 * takes the request for a text, and play decides what comes back and when, while the shop's own
 * words go through the test shop. A test arranges the reply first, then asks, then waits for
 * isBusy to fall before it looks at the messages, since the store writes them asynchronously.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { t } from '../../core/texts/i18n';
import { NetClient } from '../../net/NetClient';
import type { ConfigPropType } from './AiTextApi';
import { ChatStore, SILENCE_MS } from './ChatStore';
import { ConfigStore } from './ConfigStore';
import { promptKinds } from './promptKinds';

/**
 * Mock factories are lifted above the imports, so the function they use has to be lifted too or it
 * wouldn't exist yet.
 */
const service = vi.hoisted(() => vi.fn());
vi.mock('expo/fetch', () => ({ fetch: service }));

/** A played text service: what it is asked, and a way to say its pieces. */
function play() {
  // The stream calls start while it is being constructed, so write is set before play returns.
  const encoder = new TextEncoder();
  let write: ReadableStreamDefaultController<Uint8Array>;
  const stream = new ReadableStream<Uint8Array>({
    start(controller) {
      write = controller;
    },
  });
  const headers = { 'content-type': 'text/event-stream; charset=utf-8' };
  // Answers a single request, so each question needs a play of its own.
  service.mockResolvedValueOnce(new Response(stream, { headers }));
  return {
    say: (text: string) => write.enqueue(encoder.encode(`data: ${JSON.stringify({ text })}\n\n`)),
    finish() {
      // An event ends with an empty line; without the second line break the reader would still
      // wait for more of it.
      write.enqueue(encoder.encode('event: done\ndata: {}\n\n'));
      write.close();
    },
    fail(message: string) {
      write.enqueue(encoder.encode(`event: error\ndata: ${JSON.stringify({ message })}\n\n`));
      write.close();
    },
    // Closes without a "done", which readText takes for a text cut off.
    breakOff: () => write.close(),
    loseConnection: () => write.error(new TypeError('network error')),
    // Leaves the stream open, so only the event itself can end the answer.
    finishOnOpenLine: () => write.enqueue(encoder.encode('event: done\ndata: {}\n\n')),
  };
}

/**
 * Unpacks what the service was asked: the form body is decoded first, then the JSON inside its
 * jsonParam. Calls count from 0 within a test.
 */
const asked = (call: number) => {
  const [, { body }] = service.mock.calls[call];
  return JSON.parse(new URLSearchParams(body).get('jsonParam') ?? '');
};

/**
 * The failure is listed with each message because it belongs to the question, while the half
 * answer below it carries none.
 */
const said = (store: ChatStore) =>
  store.messages.map(({ isFromSelf, text, failure }) => [isFromSelf ? '我' : 'AI', text, failure]);

beforeEach(async () => {
  // Forgets the calls and the unused replies of the test before, so that asked(0) is this test's
  // first question.
  service.mockReset();
  await openTestShop();
});

test('a text grows piece by piece, and its service knows what the shop says about itself', async () => {
  const own = new ConfigStore();
  await own.loadConfig();
  own.updateProps('style', '简约');
  own.updateProps('tone', '亲切');
  await own.submit();
  const store = new ChatStore();
  const first = play();
  store.send('写一条朋友圈', 'post');
  first.say('周末');
  // Defined from the first piece on: until then no message answers the running question.
  await vi.waitFor(() => expect(store.growing).toBeDefined());
  expect(said(store)).toEqual([
    ['我', '写一条朋友圈', undefined],
    ['AI', '周末', undefined],
  ]);
  first.say('见');
  first.finish();
  await vi.waitFor(() => expect(store.isBusy).toBe(false));
  expect(store.messages[1].text).toBe('周末见');
  // The first question has nothing before it, and its config is the one submitted above, fetched
  // anew by the store when it asks.
  expect(asked(0)).toEqual({
    kind: 'post',
    question: '写一条朋友圈',
    messages: [],
    config: { style: '简约', tone: '亲切' },
  });

  const second = play();
  store.setDraft(' 短一点 ');
  store.sendDraft();
  // Ending without a piece makes this question fail, which doesn't matter here: only its request
  // is looked at.
  second.finish();
  await vi.waitFor(() => expect(store.isBusy).toBe(false));
  // The messages have the ids 1, 2 and 3, and only those below the question's own 3 go along, so
  // it isn't sent twice.
  expect(asked(1).messages).toEqual([
    { role: 'user', content: '写一条朋友圈' },
    { role: 'assistant', content: '周末见' },
  ]);
});

// The reasons are functions, so that the texts are looked up while the test runs and not while the
// table is built.
test.each<[string, (played: ReturnType<typeof play>, store: ChatStore) => void, () => string]>([
  ['says why it failed', (played) => played.fail('余额不足'), () => '余额不足'],
  ['breaks off', (played) => played.breakOff(), () => t('aiTextBroken')],
  ['loses its connection', (played) => played.loseConnection(), () => t('aiTextBroken')],
  ['is stopped', (_played, store) => store.stop(), () => t('aiTextStopped')],
])(
  'half a text whose service %s goes when the question is asked again',
  async (_name, end, reason) => {
    const store = new ChatStore();
    const first = play();
    store.send('写标题');
    first.say('半');
    // The half text has to be in the talk before the end comes, or there would be nothing for the
    // retry to remove.
    await vi.waitFor(() => expect(store.growing).toBeDefined());
    end(first, store);
    await vi.waitFor(() => expect(store.isBusy).toBe(false));
    expect(said(store)).toEqual([
      ['我', '写标题', reason()],
      ['AI', '半', undefined],
    ]);
    const again = play();
    // Drops question 1 and its answer 2, then asks again as message 3; the new request therefore
    // has no earlier messages.
    store.retry(store.messages[0]);
    again.say('全文');
    again.finish();
    await vi.waitFor(() => expect(store.isBusy).toBe(false));
    expect(said(store)).toEqual([
      ['我', '写标题', undefined],
      ['AI', '全文', undefined],
    ]);
    expect(asked(1).messages).toEqual([]);
  },
);

test('a text is whole when its service says so, even on a line that stays open', async () => {
  const store = new ChatStore();
  const played = play();
  store.send('写标题');
  played.say('周末见');
  played.finishOnOpenLine();
  await vi.waitFor(() => expect(store.isBusy).toBe(false));
  // Comes after the store has aborted its signal, and a piece that arrives then is dropped.
  played.say('。');
  expect(said(store)).toEqual([
    ['我', '写标题', undefined],
    ['AI', '周末见', undefined],
  ]);
});

// Two ways to the same refusal: a "done" before any text, and a reply that is neither a stream nor
// JSON, so that no message can be read from it. Neither leaves an answer in the talk.
test.each([
  ['says nothing', 'event: done\ndata: {}\n\n', 'text/event-stream'],
  ['sends a page', '<html>Bad gateway</html>', 'text/html'],
])('a service that %s has refused', async (_name, body, type) => {
  service.mockResolvedValueOnce(new Response(body, { headers: { 'content-type': type } }));
  const store = new ChatStore();
  store.send('写标题');
  await vi.waitFor(() => expect(store.isBusy).toBe(false));
  expect(said(store)).toEqual([['我', '写标题', t('serverRefused')]]);
});

test('the questions of a kind stand in the talk once, however often they are asked for', () => {
  const store = new ChatStore();
  const [post, arrival] = promptKinds();
  // Each offer takes the place of the unused one before it, so three offers leave the last alone.
  for (const kind of [post, post, arrival]) store.offer(kind);
  expect(store.messages.map(({ text }) => text)).toEqual([arrival.desc]);
});

test('a service that hangs leaves the question, and the line is free again', async () => {
  const store = new ChatStore();
  play();
  // Set before sending, because the store starts its timer at once. Promises and streams aren't
  // faked and go on as usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  store.send('写标题');
  await vi.advanceTimersByTimeAsync(SILENCE_MS);
  vi.useRealTimers();
  await vi.waitFor(() => expect(store.isBusy).toBe(false));
  expect(said(store)).toEqual([['我', '写标题', t('requestTimeOut')]]);
});

test('a server without a text service says so, and makes nothing up', async () => {
  service.mockImplementationOnce(async () => {
    try {
      return Response.json(ask('vx-rofa-ai-shop-writeText', {}));
    } catch (error) {
      // Gives the shop's refusal the usual form of code and msg. It arrives as JSON with a good
      // status, so the store has to take the reason from msg.
      return Response.json({ code: -1, msg: (error as Error).message });
    }
  });
  const store = new ChatStore();
  store.send('写标题');
  await vi.waitFor(() => expect(store.isBusy).toBe(false));
  expect(said(store)).toEqual([['我', '写标题', expect.stringContaining('没有接入文本服务')]]);
});

test('what wasn’t read can’t be saved over what the shop says about itself', async () => {
  ask('vx-rofa-ai-shop-saveSelfConfig', { style: '简约' });
  // Only the first post fails, which is the reading; isLoaded then stays false.
  const post = vi.spyOn(NetClient, 'post').mockRejectedValueOnce(new Error('offline'));
  const store = new ConfigStore();
  await expect(store.loadConfig()).rejects.toThrow('offline');
  post.mockRestore();
  // The store now holds a tone and no style. Saving that would wipe the style, so submit has to
  // throw before it sends.
  store.updateProps('tone', '亲切');
  await expect(store.submit()).rejects.toThrow();
  expect(ask('vx-rofa-ai-shop-getSelfConfig', {})).toEqual({ style: '简约' });
});

// Both ranges go through the same check: 50 to 20 and 900 to 100 are refused.
test.each([
  ['顾客年龄', { minAge: '50', maxAge: '20' }],
  ['价格', { minPrice: '900', maxPrice: '100' }],
])('a range can’t end before it begins: %s', async (_what, range) => {
  const own = new ConfigStore();
  await own.loadConfig();
  for (const [key, value] of Object.entries(range)) own.updateProps(key as ConfigPropType, value);
  await expect(own.submit()).rejects.toThrow('最低值不能高于最高值');
  // Takes the lower end, the first key of each row. Once it is empty the range is open below and
  // may be saved.
  const [open] = Object.keys(range);
  own.updateProps(open as ConfigPropType, '');
  await own.submit();
});
