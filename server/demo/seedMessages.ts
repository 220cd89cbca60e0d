/*
 * Fills the message centres of three users and the task list with entries of different ages and
 * states. The tasks come first, because seedTasks redates every message it finds and marks it
 * read, which would flatten the ages and read flags of the messages written afterwards. Clearing
 * is a separate step that has to run before the seeding, or it would remove what was just written.
 */
import { randomUUID } from 'node:crypto';
import { salesToBuyer } from '../chain/wholesale';
import { TaskState } from '../core/background/tasks';
import { saveTable } from '../core/documents/files';
import { run } from '../core/records/db';
import { annotate, dateText, insert, type Rec, records, timeText } from '../core/records/record';
import type { Unit } from './seedUnit';

/** What a year of business, written within seconds, had to say. */
export function forgetMessages() {
  // Only the kind is compared, so the rows of every unit in the table go.
  run("DELETE FROM rec WHERE kind IN ('message', 'task', 'longWork')");
}

/** A transfer that waits to be taken in. */
const SENT = 1;

const minutesAgo = (minutes: number) => timeText(new Date(Date.now() - minutes * 60_000));

/**
 * Columns keep the order in which the titles are written: { code: '款号' } becomes [{ field: 'code',
 * title: '款号' }].
 */
const columnsOf = (titles: Record<string, string>) =>
  Object.entries(titles).map(([field, title]) => ({ field, title }));

function seedTasks({ session }: Unit) {
  const goods = records('dres_style', { flag: 1, special: 0, servFlag: 0 }, session).slice(0, 12);
  const ofGoods = columnsOf({ code: '款号', name: '名称', stdprice1: '零售价' });
  saveTable({ title: '货品清单', columns: ofGoods, rows: goods }, session);
  const customers = records('sc_user_cust', { flag: 1 }, session).slice(0, 12);
  const ofCustomers = columnsOf({ userName: '姓名', mobile: '手机号' });
  saveTable({ title: '客户名单', columns: ofCustomers, rows: customers }, session);
  // 7000 minutes is a little under five days. This puts the tasks and messages present at this
  // point before the four inserted below, the oldest of which started 4503 minutes ago.
  const before = minutesAgo(7000);
  for (const { id } of records('task', {}, session)) {
    annotate('task', id, { startDate: before, endDate: before, createdDate: before }, session);
  }
  for (const { id } of records('message', {}, session)) {
    annotate('message', id, { readFlag: 1, createdDate: before }, session);
  }
  const { running, finished, failed } = TaskState;
  const tasks: [title: string, jobType: string, state: number, progress: number][] = [
    ['批量删除货品', 'batchDeleteSpu', finished, 100],
    ['批量调价', 'batchAdjustSpuPrice', finished, 100],
    ['货品同步到商城', 'mallSpuSync', failed, 35],
    ['批量修改货品', 'batchUpdateSpuProp', running, 60],
  ];
  for (const [index, [title, jobType, state, progress]] of tasks.entries()) {
    // The first task started 3 + 3 * 1500 = 4503 minutes ago and the last one 3 minutes ago, so
    // the running task is the most recent. Reordering the list changes the ages with it.
    const startDate = minutesAgo(3 + (3 - index) * 1500);
    // A running task has no end yet. The others end at the moment they started.
    const endDate = state === running ? '' : startDate;
    const times = { startDate, endDate, createdDate: startDate };
    insert('task', { ...times, title, jobType, state, progress, bizType: 'BATCH' }, session);
  }
}

/** What three people find in their message centres, some of it read. */
export function seedMessages(unit: Unit) {
  const { session } = unit;
  seedTasks(unit);
  const yesterday = dateText(new Date(Date.now() - 24 * 60 * 60_000));
  const [goods] = records('dres_style', { flag: 1, special: 0, servFlag: 0 }, session);
  // There may be no such transfer. Its message is then left out of the list, which shortens the
  // list and shifts the places of those after it.
  const [transfer] = records('transfer', { otherShopId: session.shopId, flag: SENT }, session);
  // At least one sale to this buyer must exist, because the seller is read from it at once. The
  // goods above are needed just as much, for their name and id.
  const [receipt] = salesToBuyer({}, session);
  const { uniCode: sn, unitId: epid, name: supplier } = receipt.seller;
  // The order matters twice: it sets the age of each message and, through its place, who has read
  // it.
  const messages: Partial<Rec<'message'>>[] = [
    {
      tagOne: 'salesDaily',
      title: `${yesterday} 营业日报`,
      proDate: yesterday,
      content: '点击查看昨天的销售、客户和货品',
    },
    {
      tagOne: 'sellerAchieve',
      title: `${yesterday} 销售日报`,
      proDate: yesterday,
      content: '点击查看您昨天的业绩',
    },
    { tagOne: 'viceScanPay', title: '收款到账', content: '人民路店收款268元' },
    {
      tagOne: 'invWarning',
      title: '库存低于下限',
      content: `${goods.name}剩2件`,
      body: { goods: [{ id: goods.id, name: goods.name }] },
    },
    {
      tagOne: 'ticketBrief',
      title: '新的电子小票',
      content: `${supplier}：${receipt.totalNum}件`,
      body: { sn, epid, billId: receipt.id, type: receipt.type },
    },
    ...(transfer
      ? [
          {
            tagOne: '3700',
            title: '调拨待收货',
            body: { billId: transfer.id, type: 2 },
            content: '万象城店向您调拨了货品，请及时收货',
          },
        ]
      : []),
    {
      tagOne: '1112',
      title: '商城新订单',
      body: { billId: 10086 },
      content: '您有一笔品牌商城订单等待发货',
    },
    { tagOne: '7100', title: '会员充值', content: '会员林小雨通过商城充值500元' },
    {
      tagOne: '-1',
      title: '新手教程上线',
      linkUrl: '/web/helpCenter',
      umKey: 'guide',
      content: '五分钟学会开单、盘点和会员管理',
    },
    {
      tagOne: '2087',
      title: '系统升级通知',
      content: '系统将于本周日凌晨2点至4点升级，期间可以正常开单，数据会在升级后自动同步。',
    },
  ];
  for (const [index, userId] of [101, 102, 103].entries()) {
    for (const [place, message] of messages.entries()) {
      // These parts cannot be shared between users: each daily report gets a token of its own, and
      // the achievement message points at the user who receives it.
      const own = {
        ...(message.tagOne === 'salesDaily' && { token: randomUUID() }),
        ...(message.tagOne === 'sellerAchieve' && { staffId: userId }),
      };
      // The first in the list is the oldest, and each next one is 190 minutes younger. With ten
      // messages they run from 1900 down to 190 minutes ago.
      const createdDate = minutesAgo((messages.length - place) * 190);
      // The divisor grows with the user: the first has places 0, 2, 4 and so on unread, the second
      // 0, 3, 6, the third 0, 4, 8. Place 0 is unread for all three.
      const readFlag = place % (index + 2) ? 1 : 0;
      insert('message', { ...message, ...own, userId, readFlag, createdDate }, session);
    }
  }
}
