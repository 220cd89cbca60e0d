import { row, transaction } from '../core/db';
import { escaped } from '../core/html';
import { push } from '../core/push';
import type { Rec } from '../core/record';
import type { Form } from '../core/session';
import { signIn } from '../staff/methods/attendance';

/** Plays the phone of a colleague who has scanned the shop's attendance code. */
export function attendancePage(url: URL, form?: Form) {
  const found = row<{ data: string }>(
    "SELECT data FROM rec WHERE kind = 'shop' AND json_extract(data, '$.attendanceKey') = ?",
    url.searchParams.get('key') ?? '',
  );
  if (!found) return '<p>考勤码已失效</p>';
  const shop: Rec<'shop'> = JSON.parse(found.data);
  const name = String(form?.name ?? '').trim();
  const said = name && transaction(() => signIn(shop, name));
  // Whoever looks at today's list sees it at once.
  if (said) push({ type: 'KZMessageQuilloIndexUpdate' }, { unitId: shop.unitId });
  const answer = said ? `<p>${escaped(said)}</p>` : '';
  return `<h3>${escaped(shop.name)}</h3>${answer}<form method="post">
<input name="name" required maxlength="20" placeholder="您的姓名" value="${escaped(name)}">
<button>打卡</button></form>`;
}
