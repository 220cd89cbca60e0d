/*
 * Checks the assistant's store against two counterparts. In the first group the local server
 * answers, through a played fetch that joins its event stream to the store; in the second the test
 * speaks the events itself and AssistantApi is mocked, so the order of events, cuts and lost
 * replies can be chosen exactly. Every connection adds an entry to links, through which a test
 * tells events or ends the stream. Stores come from openWindow, so that afterEach can dispose of
 * them and no link or timer reaches into the next test.
 */
import { afterEach, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { openAssistantStream } from '../../../server/ai/assistantStreams';
import { endSession } from '../../../server/core/people/sessions';
import { openTestShop } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { sdnSvc } from '../../net/sdnSvc';
import { AssistantApi, AssistantApiError } from './AssistantApi';
import { AssistantStore } from './AssistantStore';
import type { HistoryItem } from './assistantTypes';

type Stream = Parameters<typeof openAssistantStream>[1];

/** The connections that the windows have opened; a test speaks through them, or cuts them. */
const links: { cut(): void; tell(name: string, event?: object): void }[] = [];
/** Without it nobody but the test answers. */
let isServerThere = true;

vi.mock('expo/fetch', () => ({
  async fetch(
    _address: string,
    { headers, signal }: { headers: Record<string, string>; signal: AbortSignal },
  ) {
    // Does nothing until the server registers its close listener below. The body's start function
    // runs inside the constructor, so a status that the server sets at once is already known when
    // the response is returned.
    let tellServer = () => {};
    let status = 200;
    const body = new ReadableStream({
      start(controller) {
        const write = (text: string) => controller.enqueue(new TextEncoder().encode(text));
        const end = () => {
          // An aborted stream is in error already, and closing it then would throw.
          if (signal.aborted) return;
          tellServer();
          controller.close();
        };
        // When the window leaves, the server is told first, as with a closed connection, and then
        // the reader gets the reason of the abort.
        signal.addEventListener('abort', () => {
          tellServer();
          controller.error(signal.reason);
        });
        links.push({
          cut: end,
          // An event is its name, one line of JSON and an empty line; the empty line is what ends
          // it for the reader.
          tell: (name, event = {}) => write(`event: ${name}\ndata: ${JSON.stringify(event)}\n\n`),
        });
        if (!isServerThere) return;
        // The few members of a server response that the stream needs. writeHead returns the object
        // itself, as Node's does, so calls can be chained.
        const stream = {
          writeHead(code: number) {
            status = code;
            return stream;
          },
          write,
          end,
          on: (_event: 'close', listener: () => void) => {
            tellServer = listener;
          },
        };
        openAssistantStream(headers['X-Session-Id'], stream as never as Stream);
      },
    });
    return { ok: status === 200, status, body };
  },
}));

const windows: AssistantStore[] = [];

function openWindow() {
  const store = new AssistantStore();
  windows.push(store);
  return store;
}

/**
 * One line per message with its role and the first line of its text, which is enough to compare
 * order and authors. Without an id it takes the open conversation.
 */
const talk = (store: AssistantStore, id = store.activeId) =>
  store.talks.of(id).map(({ role, text }) => `${role}: ${text.split('\n')[0]}`);

const SALES = '本周销售怎么样？';
const BEST = '近30天什么卖得最好？';

beforeAll(async () => {
  await openTestShop();
  sdnSvc.setLinesByCode([{ domain: 'http://shop.test/' }], 'base');
});
beforeEach(() => {
  isServerThere = true;
});
afterEach(() => {
  // splice empties the list while handing over its stores, so none is disposed of again after the
  // next test.
  for (const store of windows.splice(0)) store.dispose();
  links.length = 0;
  vi.useRealTimers();
  vi.restoreAllMocks();
});

describe('with the local server', () => {
  test('a question is answered with steps, pieces and a card, and stands there after a restart', async () => {
    const store = openWindow();
    await store.open();
    await vi.waitFor(() => expect(store.linkState).toBe('open'));
    expect(store.suggestions).toContain(SALES);
    // Steps and half-finished texts are gone once the answer is complete, so both are collected at
    // each poll until the store is no longer busy.
    const steps = new Set<string>();
    const lengths = new Set<number>();
    await store.send(SALES);
    await vi.waitFor(() => {
      for (const { label } of store.pipeline?.steps ?? []) steps.add(label);
      lengths.add(store.activeMessages.at(-1)?.text.length ?? 0);
      expect(store.isBusy).toBe(false);
    });
    expect([...steps]).toContain('查询本周销售');
    // More than three different lengths show that the text grew in pieces, even if one of them is
    // the length of the question.
    expect(lengths.size).toBeGreaterThan(3);
    const [question, answer] = store.activeMessages;
    expect(question).toMatchObject({ text: SALES, status: '已送达' });
    expect(answer.cards).toMatchObject([{ title: '本周销售' }]);
    await store.vote(answer.messageId, answer.id, 'up');
    await store.list.rename(store.activeId, '周报');
    await store.list.togglePin(store.activeId);

    // A second store stands for the restart: it shares nothing in memory with the first, so title,
    // pin, vote and card have to come from what was saved.
    const later = openWindow();
    await later.open();
    expect(later.activeConversation).toMatchObject({ title: '周报', pinned: true, turnCount: 1 });
    expect(later.activeMessages).toMatchObject([
      { text: SALES },
      { text: answer.text, cards: answer.cards, vote: 'up' },
    ]);
    // The first window is still open, and the link of the second takes its place. The older one
    // must notice this and stop sending.
    await vi.waitFor(() => expect(store.linkState).toBe('superseded'));
    expect(store.canSend).toBe(false);
    await later.archive(later.activeId);
    await later.list.loadConversations();
    expect(later.list.archivedConversations).toMatchObject([{ title: '周报' }]);
  });

  test('what is pinned stays so while the list can’t be read', async () => {
    const { list } = openWindow();
    list.add('first', 1);
    await list.togglePin('first');
    // This list hasn't read anything when it pins. Pinning must add to what is stored; written
    // from its own empty state alone, it would lose "first".
    const later = openWindow().list;
    later.add('second', 2);
    await later.togglePin('second');
    expect(await later.loadPinned()).toEqual(expect.arrayContaining(['first', 'second']));
  });

  test('a stopped answer keeps silent, and the next question is heard', async () => {
    const store = openWindow();
    store.newConversation();
    store.connect();
    await vi.waitFor(() => expect(store.linkState).toBe('open'));
    await store.send(SALES);
    // The second message is the begun answer, so the stop falls into the middle of it.
    await vi.waitFor(() => expect(store.activeMessages).toHaveLength(2));
    store.stopCurrentResponse();
    const half = store.activeMessages[1].text;
    expect(store.canSend).toBe(true);
    await store.send(BEST);
    await vi.waitFor(() => expect(store.isBusy).toBe(false));
    expect(store.activeMessages).toHaveLength(4);
    // What had arrived by the stop stays as it was, and the pieces of the next answer go into
    // message 3 and not into this one.
    expect(store.activeMessages[1].text).toBe(half);
    expect(store.activeMessages[3].isWhole).toBe(true);
  });

  test('an answer stands whole in its own conversation, whatever is open and however often the link breaks', async () => {
    const store = openWindow();
    store.newConversation();
    store.connect();
    await vi.waitFor(() => expect(store.linkState).toBe('open'));
    const first = store.activeId;
    await store.send(SALES);
    await vi.waitFor(() => expect(store.activeMessages).toHaveLength(2));
    store.newConversation();
    // A turn belongs to its conversation: the first still waits for its answer, yet the new one
    // can ask.
    expect(store.canSend).toBe(true);
    await store.send('天气怎么样？');
    // The link breaks while two conversations may still wait. waiting becomes empty only when both
    // turns have ended, so neither answer may be lost with the link.
    links[0].cut();
    await vi.waitFor(() => expect(store.turns.waiting).toEqual([]));
    expect(talk(store, first)).toMatchObject([`user: ${SALES}`, /^assistant: 本周/]);
    const [, answer] = store.talks.of(first);
    expect(answer).toMatchObject({ isWhole: true, cards: [{}] });
    expect(talk(store).join()).toContain('没有接入文本服务');
  });

  test('a question whose answer to the request was lost is asked once', async () => {
    const store = openWindow();
    store.newConversation();
    const { sendMessage } = AssistantApi;
    // The question really arrives and is answered before the error is thrown, so for the store it
    // looks unsent although the server knows it. sendMessage was taken before the spy, otherwise
    // this would call itself.
    vi.spyOn(AssistantApi, 'sendMessage').mockImplementationOnce(async (question) => {
      await sendMessage(question);
      const asked = { conversationId: question.conversationId, limit: 9 };
      await vi.waitFor(async () => expect(await AssistantApi.history(asked)).toHaveLength(2));
      throw new Error('连接中断');
    });
    await store.send(SALES);
    expect(talk(store)).toEqual([`user: ${SALES}`, 'system: 连接中断']);
    // Sending again must be recognised as the same question: one question and one answer remain,
    // and the line with the reason doesn't count as either.
    await store.resend(store.activeMessages[0]);
    expect(store.activeMessages.filter(({ role }) => role === 'user')).toMatchObject([
      { text: SALES, status: '已送达' },
    ]);
    expect(store.activeMessages.filter(({ role }) => role === 'assistant')).toHaveLength(1);
    expect(store.canSend).toBe(true);
  });

  test('whoever is logged out hears nothing more', async () => {
    const store = openWindow();
    await store.open();
    await vi.waitFor(() => expect(store.linkState).toBe('open'));
    endSession(stores.userStore.sessionId);
    // Only the second window connects with the ended session, but the expectation is about the
    // first, which has done nothing itself.
    openWindow().connect();
    await vi.waitFor(() => expect(store.linkState).toBe('invalid'));
  });
});

describe('with a gateway that the test plays', () => {
  type Say = (name: string, event?: object) => void;
  const A = 'talk-a';
  const B = 'talk-b';
  // The played gateway counts from an hour ago, so its times differ plainly from the local clock.
  // Mixing the two would put messages in the wrong order, and the tests below would show it.
  const AT = Date.now() - 3_600_000;
  const at = (seconds: number) => AT + seconds * 1000;
  const item = (fields: Partial<HistoryItem>): HistoryItem => ({
    id: '9',
    messageId: 'r1',
    role: 'assistant',
    text: '共12件。',
    createdAt: at(9),
    cards: [],
    ...fields,
  });

  let history: HistoryItem[] = [];

  // Leaves a store with conversation A open and its first question waiting for an answer. Nobody
  // but the test answers, and the questions get times 10 seconds apart: q1 at second 10, q2 at
  // second 20. The history is read at the moment of the call, so a test can fill it later.
  async function begin() {
    isServerThere = false;
    let asked = 0;
    history = [];
    vi.spyOn(AssistantApi, 'sendMessage').mockImplementation(async () => {
      asked += 1;
      return { messageId: `q${asked}`, createdAt: at(asked * 10) };
    });
    vi.spyOn(AssistantApi, 'stop').mockResolvedValue(undefined);
    vi.spyOn(AssistantApi, 'history').mockImplementation(async ({ conversationId }) =>
      conversationId === A ? history : [],
    );
    const store = openWindow();
    store.connect();
    await vi.waitFor(() => expect(store.linkState).toBe('open'));
    await store.openConversation(A);
    await store.send('卖了多少？');
    // The newest link is looked up at each call, so after a reconnect the words go to the link
    // that is alive.
    const say: Say = (name, event) => links.at(-1)?.tell(name, event);
    return { store, say };
  }

  const piece = (chunk: string, fields = {}) =>
    ['agent_reply_delta', { conversationId: A, messageId: 'r1', chunk, ...fields }] as const;
  const whole = (fields = {}) =>
    ['message', { conversationId: A, messageId: 'r1', text: '共12件。', ...fields }] as const;
  const card = ['message_card', { conversationId: A, messageId: 'r1', title: '销量' }] as const;

  type Event = readonly [name: string, event?: object];

  // Events in, texts out: each expected string is a message's text followed by + and the title of
  // each of its cards. The whole text replaces what the pieces gave. In the row with the lost
  // piece they join to 共。 and the end puts 共12件。 in its place. A card told twice appears once, and
  // an error keeps the begun text and adds its own line.
  test.each<[string, Event[], string[]]>([
    ['pieces in order', [piece('共12'), piece('件。'), whole()], ['共12件。']],
    ['a card before its text', [card, piece('共12'), whole()], ['共12件。 +销量']],
    ['a card after its text', [piece('共'), card, whole()], ['共12件。 +销量']],
    ['a card after the end, told twice', [whole(), card, card], ['共12件。 +销量']],
    ['a piece was lost', [piece('共'), piece('。'), whole()], ['共12件。']],
    ['pieces that come after the end', [whole(), piece('件。')], ['共12件。']],
    ['no name: the open conversation waits', [whole({ conversationId: '' })], ['共12件。']],
    ['an answer without an id', [whole({ messageId: '' })], ['共12件。']],
    ['an error', [piece('共'), ['error', { conversationId: A, message: '太忙' }]], ['共', '太忙']],
  ])('%s', async (_reason, events, expected) => {
    const { store, say } = await begin();
    for (const event of events) say(...event);
    await vi.waitFor(() => {
      // The first message is the question from begin, which is the same in all rows.
      const shown = store.activeMessages
        .slice(1)
        .map(({ text, cards }) =>
          [text, ...(cards ?? []).map(({ title }) => `+${title}`)].join(' '),
        );
      expect(shown).toEqual(expected);
      expect(store.isBusy).toBe(false);
    });
  });

  test('the rest of a stopped answer isn’t heard, also when its end comes during the next one', async () => {
    const { store, say } = await begin();
    say(...piece('共'));
    await vi.waitFor(() => expect(store.activeMessages).toHaveLength(2));
    store.stopCurrentResponse();
    // This piece belongs to the stopped answer and must not lengthen it, as the final list with 共
    // shows.
    say(...piece('12'));
    await store.send('还剩多少？');
    // The end of r1 arrives while the second question waits. It must not end that turn, which is
    // why the store is still expected to be busy after the first piece of r2.
    say(...whole());
    say(...piece('还剩', { messageId: 'r2' }));
    await vi.waitFor(() => expect(store.activeMessages).toHaveLength(4));
    expect(store.isBusy).toBe(true);
    say(...whole({ messageId: 'r2', text: '还剩5件。' }));
    await vi.waitFor(() => expect(store.isBusy).toBe(false));
    expect(talk(store)).toEqual([
      'user: 卖了多少？',
      'assistant: 共',
      'user: 还剩多少？',
      'assistant: 还剩5件。',
    ]);
  });

  test('an answer for a conversation that isn’t open ends its own turn, and is announced', async () => {
    const { store, say } = await begin();
    await store.openConversation(B);
    expect(store.canSend).toBe(true);
    await store.send('还剩多少？');
    say(...whole());
    await vi.waitFor(() => expect(store.crossTabNotice).toBe('另一个会话有新回复'));
    // Only the turn of A has ended; B goes on waiting although the answer arrived while it was
    // open.
    expect(store.turns.waiting).toEqual([B]);
    expect(talk(store)).toEqual(['user: 还剩多少？']);
    expect(talk(store, A)).toEqual(['user: 卖了多少？', 'assistant: 共12件。']);
  });

  test('a history that can’t be read says nothing in the conversation that was begun meanwhile', async () => {
    const { store } = await begin();
    let fail = (_error: Error) => {};
    // The promise runs its function at once, so fail is the real reject before the history is
    // asked for. Once applies to B alone, and later calls use the mock from begin again.
    vi.mocked(AssistantApi.history).mockReturnValueOnce(
      new Promise((_resolve, reject) => {
        fail = reject;
      }),
    );
    const opening = store.openConversation(B);
    // Starting a conversation has to end the loading state at once, although the request for B is
    // still under way; its late failure then belongs to nothing that is shown.
    store.newConversation();
    expect(store.loadingHistory).toBe(false);
    fail(new Error('连接中断'));
    await opening;
    expect(store.historyError).toBe('');
  });

  test('a question that arrives after another conversation was opened is known there', async () => {
    const { store, say } = await begin();
    say(...whole());
    await vi.waitFor(() => expect(store.isBusy).toBe(false));
    let arrive = (_sent: { messageId: string; createdAt: number }) => {};
    vi.mocked(AssistantApi.sendMessage).mockReturnValueOnce(
      new Promise((resolve) => {
        arrive = resolve;
      }),
    );
    const sending = store.send('还剩多少？');
    // The question is still on its way when B opens, so its id has to be stored in A's talk and
    // not in the open one.
    await store.openConversation(B);
    arrive({ messageId: 'q9', createdAt: at(30) });
    await sending;
    history = [
      item({ id: '8', messageId: 'q9', role: 'user', text: '还剩多少？', createdAt: at(30) }),
    ];
    // The history brings the same question as q9. Matching by that id leaves one entry after the
    // first question and its answer; without it the question would stand there twice.
    await store.openConversation(A);
    expect(store.activeMessages.slice(2)).toMatchObject([{ text: '还剩多少？', status: '已送达' }]);
  });

  test('whoever has to log in again can ask nothing, and his question stays', async () => {
    const { store } = await begin();
    // The turn from begin has to end first, since the store doesn't send while it waits.
    store.stopCurrentResponse();
    vi.mocked(AssistantApi.sendMessage).mockRejectedValueOnce(new AssistantApiError('会话', true));
    await store.send('还剩多少？');
    // The list must match in length too, so unlike a network failure this one adds no line with a
    // reason.
    expect(store.activeMessages.slice(1)).toMatchObject([{ text: '还剩多少？', hasFailed: true }]);
    expect(store).toMatchObject({ linkState: 'invalid', canSend: false });
  });

  test('an answer that broke off is completed from the history, and its turn ends', async () => {
    const { store, say } = await begin();
    say(...piece('共'));
    await vi.waitFor(() => expect(store.activeMessages).toHaveLength(2));
    // Same message id as the piece and a time after the question at second 10, so the saved answer
    // completes the begun one instead of becoming a third message.
    history = [item({ createdAt: at(12), cards: [{ title: '销量', rows: [] }] })];
    links.at(-1)?.cut();
    await vi.waitFor(() => expect(store.isBusy).toBe(false));
    expect(store.activeMessages[1]).toMatchObject({ text: '共12件。', cards: [{ title: '销量' }] });
    expect(store.activeMessages).toHaveLength(2);
  });

  test('a clock that is fast puts no answer above its question', async () => {
    const { store, say } = await begin();
    // By the gateway's times the order is question 10, answer 12, question 20, answer 22. Stamped
    // with the local clock, an hour later, the first answer would land behind the second question.
    say(...whole({ at: new Date(at(12)).toISOString() }));
    await vi.waitFor(() => expect(store.isBusy).toBe(false));
    await store.send('还剩多少？');
    store.mergeHistory(A, [
      item({ id: '7', messageId: 'r2', text: '还剩5件。', createdAt: at(22) }),
    ]);
    expect(talk(store)).toEqual([
      'user: 卖了多少？',
      'assistant: 共12件。',
      'user: 还剩多少？',
      'assistant: 还剩5件。',
    ]);
  });

  test('two minutes count from the last sign of an answer', async () => {
    const { store } = await begin();
    // Fake time starts after begin, which needs real waiting. The turn is then started again so
    // that its timer runs on the fake clock.
    vi.useFakeTimers();
    store.turns.startTurn(A);
    vi.advanceTimersByTime(100_000);
    // The piece at 100 seconds starts the two minutes anew, so they end at 220. At 200 there are
    // still just the question and the piece, and the last 20 seconds bring the timeout. B is open
    // meanwhile, so the limit has to work for a conversation that isn't shown.
    store.onReplyDelta({ conversationId: A, messageId: 'r1', chunk: '共' });
    await store.openConversation(B);
    vi.advanceTimersByTime(100_000);
    expect(talk(store, A)).toHaveLength(2);
    vi.advanceTimersByTime(20_000);
    expect(talk(store, A).at(-1)).toContain('超时');
    expect(store.turns.waiting).toEqual([]);
  });

  test('without network the question stays, with a reason, and is sent again', async () => {
    const { store } = await begin();
    store.stopCurrentResponse();
    const offline = new KZError(NetErrorType.NotInternet, '网络未连接');
    vi.mocked(AssistantApi.sendMessage).mockRejectedValueOnce(offline);
    await store.send('还剩多少？');
    expect(store.activeMessages.slice(1)).toMatchObject([
      { text: '还剩多少？', status: '发送失败', hasFailed: true },
      { text: '网络未连接' },
    ]);
    // After the second attempt the question itself is the last message, so the reason for the
    // failure no longer stands below it, and a new turn waits.
    await store.resend(store.activeMessages[1]);
    expect(store.activeMessages.at(-1)).toMatchObject({ text: '还剩多少？', status: '已送达' });
    expect(store.isBusy).toBe(true);
  });
});
