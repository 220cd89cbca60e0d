import { minus } from '../../../src/core/numbers/DecimalMath';
import { Features } from '../../../src/core/rights/Features';
import type { Fields, Paged } from '../../core/forms/form';
import type { Handlers } from '../../core/forms/handlers';
import { addOrEdit, allow } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { sum } from '../../core/records/amounts';
import { rows } from '../../core/records/db';
import {
  flag,
  get,
  pageOf,
  type Rec,
  records,
  roundMoney,
  save,
  timeText,
} from '../../core/records/record';
import type { FieldOf } from '../../core/records/recordFields';
import { say } from '../../core/texts/say';
import { seenPrices } from '../../goods/seenPrices';
import type { Style } from '../../goods/styleFilter';
import { styleOf } from '../../goods/styles';
import { returnsOf } from '../../sale/goodsLeft';
import { isTime } from '../isTime';
import { refuseForeign, toChange } from '../ownOffers';
import { ACT_GROUP, actGroup } from '../promotions';

const { timeLimitD } = Features;

const isWhole = (given: unknown, most: number) =>
  Number.isInteger(Number(given)) && Number(given) >= 1 && Number(given) <= most;

type FlashSaleForm = Fields<FieldOf<'secondKill'> | 'id' | 'goodsItem'>;

/** One of the goods at a price for some hours, as it is kept. */
function checked(form: FlashSaleForm, session: Session) {
  const { id, goodsItem, startDate, endDate, limitFlag, limitNum, execNum, stockNum } = form;
  if (Number(id) > 0) {
    refuseForeign('secondKill', id, session);
    const isOver = actGroup(get('secondKill', id, session), timeText()) === ACT_GROUP.ended;
    if (isOver) refuse('秒杀已结束，不能修改');
  }
  const spuId = Number(goodsItem?.tenantSpuId);
  if (!styleOf(spuId, session)) refuse('请选择货品');
  if (!isTime(startDate) || !isTime(endDate)) refuse('请选择活动的开始和结束时间');
  if (endDate <= startDate) refuse('结束时间须晚于开始时间');
  if (endDate <= timeText()) refuse('结束时间不能早于现在');
  if (!(Number(execNum) > 0)) refuse('秒杀价须大于0');
  if (!isWhole(stockNum, 2 ** 31 - 1)) refuse('秒杀数量须为正整数');
  const isTaken = records('secondKill', { flag: 1, spuId }, session).some(
    (other) => other.id !== Number(id) && other.startDate < endDate && startDate < other.endDate,
  );
  if (isTaken) refuse('该货品在这段时间已有秒杀，请修改时间或货品');
  const isLimited = String(limitFlag) === '1';
  if (isLimited && !isWhole(limitNum, 100)) refuse('限购数量须为1到100的整数');
  return {
    id: form.id,
    spuId,
    startDate,
    endDate,
    flag: 1,
    limitFlag: isLimited ? '1' : '0',
    limitNum: isLimited ? String(limitNum) : '',
    execNum: Number(execNum),
    stockNum: Number(stockNum),
  };
}

function shown({ spuId, ...sale }: Rec<'secondKill'>, session: Session) {
  const goods: Partial<Style> = styleOf(spuId, session) ?? {};
  const { name, code, docId, special, ...style } = seenPrices(session)(goods);
  const prices = Object.entries(style).filter(([field]) => field.startsWith('stdprice'));
  return {
    ...sale,
    goodsItem: { tenantSpuId: spuId, name, code, docId, special, ...Object.fromEntries(prices) },
    groupFlag: actGroup(sale, timeText()),
  };
}

const listSales: Handler<Fields<'groupFlag'> & Paged> = (form, session) => {
  const found = records('secondKill', { flag: '0,1' }, session)
    .map((sale) => shown(sale, session))
    .filter(({ groupFlag }) => form.groupFlag === undefined || groupFlag === Number(form.groupFlag))
    .reverse();
  return { rows: pageOf(found, form), total: found.length };
};

/** What the mall has sold of it. */
const stat: Handler<Fields<'id'>> = ({ id }, session) => {
  const { spuId, stockNum } = get('secondKill', id, session);
  const lines = rows<{ id: number; bill: number; num: number; money: number; compId: number }>(
    `SELECT id, bill, num, money, compId
     FROM line WHERE tenantSpuId = ? AND kind = 'sale' AND unitId = ? AND flag = 1 AND num > 0
       AND json_extract(data, '$.secondKillActId') = ?`,
    spuId,
    session.unitId,
    Number(id),
  );
  const bills = [...new Set(lines.map(({ bill }) => bill))];
  const returns = bills.flatMap((bill) => returnsOf(bill));
  const kept = lines
    .map((line) => {
      const back = returns.filter((one) => one.line === line.id);
      return {
        ...line,
        num: minus(line.num, sum(back.map((one) => one.num))),
        money: minus(line.money, sum(back.map((one) => one.money))),
      };
    })
    .filter((line) => line.num > 0);
  const num = sum(kept.map((line) => line.num));
  return {
    rows: [
      { title: say('已售件数'), value: num },
      { title: say('销售金额'), value: roundMoney(sum(kept.map(({ money }) => money))) },
      { title: say('购买人数'), value: new Set(kept.map(({ compId }) => compId)).size },
      { title: say('剩余件数'), value: Math.max(0, stockNum - num) },
    ],
  };
};

export default {
  'vx-act-secondKill-list': listSales,
  'vx-act-secondKill-get': ({ id }, session) => shown(get('secondKill', id, session), session),
  'vx-act-secondKill-save': allow(
    addOrEdit(timeLimitD.add, timeLimitD.edit),
    save('secondKill', 'spuId startDate endDate flag limitFlag limitNum execNum stockNum', checked),
  ),
  'vx-act-secondKill-disable': allow(
    toChange('secondKill', timeLimitD.edit),
    flag('secondKill', 0),
  ),
  'vx-act-secondKill-stat': stat,
} satisfies Handlers;
