import { push } from '../core/background/push';
import { escaped } from '../core/documents/html';
import { atShop } from '../core/places/shopClock';
import { row, transaction } from '../core/records/db';
import type { Rec } from '../core/records/record';
import { signIn } from '../staff/methods/attendance';
import { customerPage, shopHead } from './customerPage';
import { said } from './numberSteps';
import type { PageForm } from './PageForm';

const TITLE = '打卡';

const LONGEST_NAME = 50;

/** By this its people see who has signed in with one phone. */
const PHONE = '<input type="hidden" name="phone">';
const namePhone = (nonce: string) => `<script nonce="${nonce}">
const phone = (localStorage.phone ??= Math.random().toString(36).slice(2));
for (const field of document.getElementsByName('phone')) field.value = phone;
</script>`;

const askName = `<form method="post">${PHONE}
<label>您的姓名<input name="name" required maxlength="${LONGEST_NAME}" autocomplete="name"></label>
<button>打卡</button></form>`;

const askAgain = (name: string) => `${said('您刚刚打过卡，现在要下班打卡吗？')}
<form method="post">${PHONE}<input type="hidden" name="name" value="${escaped(name)}">
<button name="isSure" value="1">下班打卡</button></form>`;

/** What one of the staff opens who has scanned the shop's attendance code. */
export function attendancePage({ searchParams }: URL, nonce: string, form?: PageForm) {
  const found = row<{ data: string }>(
    "SELECT data FROM rec WHERE kind = 'shop' AND flag = 1 AND json_extract(data, '$.attendanceKey') = ?",
    searchParams.get('key') ?? '',
  );
  if (!found) return customerPage(TITLE, '<header><p>考勤码已失效</p></header>');
  const shop: Rec<'shop'> = JSON.parse(found.data);
  const place = { unitId: shop.unitId, shopId: shop.id };
  const page = (body: string) => customerPage(TITLE, shopHead(place) + body + namePhone(nonce));
  const name = String(form?.name ?? '')
    .trim()
    .slice(0, LONGEST_NAME);
  if (!name) return page(askName);
  const phone = String(form?.phone ?? '').slice(0, LONGEST_NAME);
  const sign = () =>
    transaction(() => signIn(shop, name, new Date(), { phone, isSure: Boolean(form?.isSure) }));
  const answer = atShop(place, sign);
  if (!answer) return page(askAgain(name));
  // Whoever looks at today's list sees it at once.
  push({ type: 'KZMessageQuilloIndexUpdate' }, { unitId: shop.unitId });
  return page(said(answer));
}
