import { randomUUID } from 'node:crypto';
import { Features } from '../../src/core/rights/Features';
import { daily } from '../core/background/daily';
import { peopleWith } from '../core/people/people';
import { may } from '../core/people/rights';
import type { Session } from '../core/people/session';
import { get, insert } from '../core/records/record';
import { figuresOfHome } from './methods/home';

/** Who looks at the shop's diary reads in the evening how the day went. */
function sendShopReport(session: Session, day: string) {
  const { shopId } = session;
  const { name } = get('shop', shopId, session);
  for (const person of peopleWith(Object.values(Features.diary), shopId, session)) {
    const { salesDiary } = figuresOfHome({ startDate: day }, person);
    const { salesBillNum, salesNum, salesMoney } = salesDiary;
    // On a day off there is nothing to tell, nor to who sees only what he sold himself.
    if (!salesBillNum) continue;
    const money = may(Features.homePage.saleSum, person) ? `销售${salesMoney}元，` : '';
    const message = {
      title: `${day} 营业日报`,
      content: `${name}：${money}${salesNum}件，共${salesBillNum}单`,
      // The page of the report is opened without a login.
      tagOne: 'salesDaily',
      proDate: day,
      token: randomUUID(),
      readFlag: 0,
    };
    insert('message', { ...message, userId: person.userId, shopId }, session);
  }
}

daily({ name: 'shopReport', hour: 22, isOfShop: true, work: sendShopReport });
