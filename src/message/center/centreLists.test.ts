import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { finishTask } from '../../../server/core/background/tasks';
import { publicGatewayKey } from '../../../server/core/people/gatewayKey';
import type { Session } from '../../../server/core/people/session';
import { get, insert, update } from '../../../server/core/records/record';
import { ask, openTestShop, removeAll } from '../../bill/testShop';
import { AppConfig } from '../../core/AppConfig';
import { stores } from '../../core/stores';
import { MessageCenterStore } from '../MessageCenterStore';
import { messageApi } from '../messageApi';
import { MessageListStore } from './MessageListStore';
import { TaskListStore } from './TaskListStore';

const session = { unitId: 1, shopId: 11, userId: 101 } as Session;

const write = (title: string, userId = 101) =>
  insert('message', { title, tagOne: 'viceScanPay', readFlag: 0, userId }, session).id;

beforeAll(async () => {
  AppConfig.gatewayKey = publicGatewayKey();
  await openTestShop();
});
beforeEach(() => {
  removeAll('message');
  removeAll('task');
  stores.messageCenterStore = new MessageCenterStore();
});

const titles = (store: MessageListStore) => store.dataSource.map(({ title }) => title);
const unread = (store: MessageListStore) =>
  store.dataSource.filter((message) => message.unread).map(({ title }) => title);

test('what comes while somebody reads stands above, no row is there twice, and none is left out', async () => {
  const ids = Array.from({ length: 45 }, (_, index) => write(`${index}`));
  const store = new MessageListStore();
  await store.reload();
  await store.loadMore();
  write('新');
  update('message', ids[10], { readFlag: 1 }, session);
  await store.renew();
  expect(titles(store).slice(0, 2)).toEqual(['新', '44']);
  expect(unread(store)).not.toContain('10');
  await store.loadMore();
  expect(titles(store)).toEqual(['新', ...ids.map((_, index) => String(44 - index))]);
  expect(store.isNoMoreData).toBe(true);
});

test('a message counts as read at once, and stays so in the list when the server doesn’t hear', async () => {
  const [, second] = [write('一'), write('二'), write('别人的', 102)];
  const store = new MessageListStore();
  await store.reload();
  await stores.messageCenterStore.syncUnreadMessageCount();
  expect(stores.messageCenterStore.unreadMessageCount).toBe(2);
  const [message] = store.dataSource;
  expect(message.id).toBe(second);
  vi.spyOn(messageApi, 'updateUnreadMessageState').mockRejectedValueOnce(new Error('断网'));
  const marking = store.markRead(message);
  expect(unread(store)).toEqual(['一']);
  await expect(marking).rejects.toThrow('断网');
  expect(unread(store)).toEqual(['一']);
  await store.markAllRead();
  expect([unread(store), stores.messageCenterStore.unreadMessageCount]).toEqual([[], 0]);
  expect(
    ask('vx-rofa-message-findMsgList', {}).rows.map((row: { unread: number }) => row.unread),
  ).toEqual([0, 0]);
});

test('a list that failed at first is whole with the next news', async () => {
  write('一');
  const store = new MessageListStore();
  vi.spyOn(messageApi, 'fetchMessageList').mockRejectedValueOnce(new Error('断网'));
  await expect(store.reload()).rejects.toThrow('断网');
  await store.renew();
  expect([titles(store), store.hasFailed]).toEqual([['一'], false]);
  await store.loadMore();
  expect([titles(store), store.isNoMoreData]).toEqual([['一'], true]);
});

test('tasks and files have lists of their own; they travel encrypted', async () => {
  finishTask('batchDeleteSpu', session);
  const tasks = new TaskListStore();
  await tasks.reload();
  expect(tasks.dataSource).toMatchObject([{ title: '批量删除货品', state: 2, progress: 100 }]);
  const files = new TaskListStore('EXPORT');
  await files.reload();
  expect(files.dataSource).toEqual([]);
});

test('"all read" means what the centre lists, and no suggestion of the assistant', async () => {
  write('一');
  const suggestion = {
    title: '生日',
    tagOne: 'custBirthday',
    bizType: '5000',
    readFlag: 0,
    userId: 101,
  };
  const { id } = insert('message', suggestion, session);
  const store = new MessageListStore();
  await store.reload();
  await store.markAllRead();
  expect(unread(store)).toEqual([]);
  expect(get('message', id, session).readFlag).toBe(0);
});
