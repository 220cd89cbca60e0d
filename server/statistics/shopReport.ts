import { randomUUID } from 'node:crypto';
import { Features } from '../../src/core/rights/Features';
import { peopleWith } from '../core/people/people';
import { may } from '../core/people/rights';
import { get } from '../core/records/record';
import { eveningReport } from './eveningReport';
import { figuresOfHome } from './methods/home';

/** Who looks at the shop's diary reads in the evening how the day went. */
eveningReport('shopReport', 'salesDaily', (session, day) => {
  const { shopId } = session;
  const { name } = get('shop', shopId, session);
  return peopleWith(Object.values(Features.diary), shopId, session).flatMap((person) => {
    const { salesDiary } = figuresOfHome({ startDate: day }, person);
    const { salesBillNum, salesNum, salesMoney } = salesDiary;
    // On a day off there is nothing to tell, nor to who sees only what he sold himself.
    if (!salesBillNum) return [];
    const money = may(Features.homePage.saleSum, person) ? `销售${salesMoney}元，` : '';
    return {
      userId: person.userId,
      title: `${day} 营业日报`,
      content: `${name}：${money}${salesNum}件，共${salesBillNum}单`,
      // The page of the report is opened without a login.
      token: randomUUID(),
    };
  });
});
