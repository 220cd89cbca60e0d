import type { TestPhone } from '../../server/pages/testPhone';

const moneyIn = (text = '') => Number(text.replace(/[^\d.]/g, ''));

/** What the entries of a list on a card come to. */
function sumOfList(page: string, title: string, figure: RegExp) {
  const list = page.split('class="history"').find((part) => part.includes(`<b>${title}</b>`)) ?? '';
  const entries = [...list.replace(`<b>${title}</b>`, '').matchAll(figure)];
  return entries.reduce((sum, [, text]) => sum + (text.includes('-') ? -1 : 1) * moneyIn(text), 0);
}

/** The figures of a card on a phone. */
export function cardOnPhone(phone: TestPhone) {
  const page = phone.open();
  const shown = new Map(
    [...page.matchAll(/<dt>(.*?)<\/dt><dd>(.*?)<\/dd>/g)].map(
      ([, name, text]) =>
        [name, text].map((html) => html.replace(/<[^>]+>/g, '')) as [string, string],
    ),
  );
  const owed = shown.get('欠款');
  const visits = [...shown.values()].map((text) => /^剩(\d+)次$/.exec(text)?.[1]);
  const coupons = page.split('class="coupon"').slice(1);
  return {
    page,
    level: shown.get('等级'),
    points: moneyIn(shown.get('积分')),
    balance: owed ? -moneyIn(owed) : moneyIn(shown.get('余额') ?? shown.get('可用余额')),
    gift: moneyIn(shown.get('赠金')),
    coupons: coupons.filter((coupon) => !coupon.includes('起可用')).length,
    listed: {
      points: sumOfList(page, '积分明细', /<b>(.*?)<\/b>/g),
      balance: sumOfList(page, '余额明细', /<b>(.*?)<\/b>/g),
      gift: sumOfList(page, '余额明细', /赠金<\/span> (.*?)<\/small>/g),
    },
    visits: Number(visits.find(Boolean) ?? 0),
  };
}
