import { daily } from './daily';
import { salesByStaff } from './methods/staffFigures';
import { param } from './params';
import { insert, records } from './record';
import type { Form, Session } from './session';

const NOTHING = { performance: 0, totalNum: 0, billNum: 0 };

/** Who holds a position that gets the report reads what he sold that day. */
function sendSellerReport(session: Session, day: string) {
  const setting = JSON.parse(param('unit', session.unitId, 'seller_daily_report') || '{}');
  if (Number(setting.flag) !== 1) return;
  const chosen: string[] = [setting.roleIds ?? []].flat().map(String);
  const people = records('hr_staff', { flag: 1 }, session).filter(({ roleIds }) =>
    String(roleIds ?? '')
      .split(',')
      .some((id) => chosen.includes(id)),
  );
  const form = { proDateGte: day, proDateLte: day, pageSize: 10_000 };
  const { rows: figures } = salesByStaff(form, session) as { rows: Form[] };
  for (const { id, shopId } of people) {
    const own = figures.find((row) => row.id === id) ?? NOTHING;
    const content = `业绩${own.performance}元，销售${own.totalNum}件，共${own.billNum}单`;
    const message = { title: `${day} 销售日报`, content, tagOne: 'sellerAchieve', readFlag: 0 };
    insert('message', { ...message, userId: id, shopId, proDate: day, staffId: id }, session);
  }
}

daily({ name: 'sellerReport', hour: 22, work: sendSellerReport });
