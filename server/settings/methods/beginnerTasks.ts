import { BillRecordType } from '../../../src/bill/BillRecordType';
import {
  type NewbieTaskCode,
  TaskStatus,
} from '../../../src/components/guide/newbie/newbieTaskSteps';
import { Features } from '../../../src/core/rights/Features';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow, everybody, may } from '../../core/people/rights';
import type { Session } from '../../core/people/session';
import { insert, isThereAny, type Rec, records, update } from '../../core/records/record';
import type { Kind } from '../../core/records/recordFields';
import { inWords, say } from '../../core/texts/say';
import { isBeforeFirstSale, learnsSince } from '../beginners';

const { Uncompleted, InProgress, Completed, ReOpen } = TaskStatus;

/** What a new shop learns, in the order in which it is recommended. */
const TASKS: Record<'mustSet' | 'compulsory' | 'mustKnow', [NewbieTaskCode, string][]> = {
  mustSet: [
    ['enterLedger', '录入旧账'],
    ['useScanPay', '使用扫码收款'],
    ['createVipCard', '设置会员卡'],
    ['setSalesPriceRatio', '设置售价比例'],
    ['functionSettings', '功能设置'],
    ['generalSettings', '本机偏好设置'],
  ],
  compulsory: [
    ['createSpu', '新增货品'],
    ['createPurBill', '新增采购单'],
    ['createSalesBill', '开一张销售单'],
    ['authEmployee', '员工授权'],
    ['createCustomer', '新增客户'],
    ['createSalesBackBill', '销售退货'],
    ['usePurScan', '扫码入库'],
    ['useImageScan', '拍照入库'],
    ['createPurBackBill', '采购退货'],
    ['createMemberRegisterPlan', '新会员送券'],
    ['createRechargeBill', '会员充值'],
    ['connectCloudScanner', '连接云扫码'],
    ['usePrintLabel', '打印标签'],
  ],
  mustKnow: [
    ['dataExport', '数据导出'],
    ['versionUpgrade', '版本升级'],
  ],
};

/** Offered beside the tasks: it brings customers back. */
const STICKERS = {
  code: 'touchSticker',
  title: '碰一碰贴纸',
  desc: '顾客用手机碰一碰，就能加微信、连Wi-Fi、领券',
};

/** Records of a kind, and by which fields they tell. */
type Trace = [Kind, Record<string, string | number>?];

/** What a business has that has done a task, whoever did it and however he began. */
const traces = ({ userId }: Session): Partial<Record<NewbieTaskCode, Trace>> => ({
  createVipCard: ['cardTemplate'],
  createSalesBill: ['sale', { salesNumGt: 0 }],
  createSalesBackBill: ['sale', { backNumLt: 0 }],
  createSpu: ['dres_style'],
  usePurScan: ['purchase', { srcType: BillRecordType.ScanBill }],
  useImageScan: ['ocrTicket', { purBillIdGt: 0 }],
  createPurBill: ['purchase', { salesNumGt: 0 }],
  createPurBackBill: ['purchase', { backNumLt: 0 }],
  createCustomer: ['sc_user_cust'],
  createMemberRegisterPlan: ['couponPlan', { planKind: 'newUserCoupPlan' }],
  createRechargeBill: ['recharge'],
  authEmployee: ['authorization', { staffIdNe: userId }],
  connectCloudScanner: ['cloudDevice', { paramsGt: ' ' }],
});

/** They go with the user, whatever device he takes. */
const progressOf = ({ userId }: Session, session: Session) =>
  records('beginnerTask', { userId, flag: 1 }, session);

const tasks: HandlerOf<'vx-rofa-getBeginnerTasks'> = (_form, session) => {
  const known = progressOf(session, session);
  const found = traces(session);
  const idGt = learnsSince(session) ?? 0;
  const stateOf = (code: NewbieTaskCode) => {
    const state = known.find((task) => task.code === code)?.state ?? Uncompleted;
    if (state === Completed || state === ReOpen) return state;
    const [kind, form] = found[code] ?? [];
    return kind && isThereAny(kind, { flag: 1, idGt, ...form }, session) ? Completed : state;
  };
  const groups = Object.entries(TASKS).map(([group, items]) => [
    group,
    items.map(([code, title]) => ({ code, title: say(title), state: stateOf(code) })),
  ]);
  return {
    ...Object.fromEntries(groups),
    marketReceiveCustFunc: may(Features.touchStickers.query, session) ? [inWords(STICKERS)] : [],
    cardHidden: known.some(({ hideCard }) => hideCard),
    // Not every shop has a scanner or staff: who has sold may do without the rest.
    cardClosable: !isBeforeFirstSale(session),
    firstRecordTime: known[0]?.createdDate ?? '',
  };
};

function keep(code: string, fields: Partial<Rec<'beginnerTask'>>, session: Session) {
  const known = progressOf(session, session).find((task) => task.code === code);
  if (known) update('beginnerTask', known.id, fields, session);
  else insert('beginnerTask', { userId: session.userId, code, ...fields }, session);
}

const isRunning = (state: number) => state === InProgress || state === ReOpen;

const updateProgress: HandlerOf<'vx-rofa-updateBeginnerTaskProgress'> = (
  { list = [] },
  session,
) => {
  const codes = new Set(
    Object.values(TASKS).flatMap((items) => items.map(([code]) => String(code))),
  );
  for (const { taskItemCode, state, hideCard } of list) {
    if (hideCard) keep('', { hideCard: true }, session);
    if (!codes.has(taskItemCode) || !Object.values(TaskStatus).includes(state)) continue;
    // Another device may have another one running.
    for (const other of isRunning(state) ? progressOf(session, session) : []) {
      const ended = other.state === ReOpen ? Completed : Uncompleted;
      if (isRunning(other.state)) update('beginnerTask', other.id, { state: ended }, session);
    }
    keep(taskItemCode, { state }, session);
  }
  return { val: 1 };
};

export default {
  'vx-rofa-getBeginnerTasks': tasks,
  'vx-rofa-updateBeginnerTaskProgress': allow(everybody, updateProgress),
} satisfies Handlers;
