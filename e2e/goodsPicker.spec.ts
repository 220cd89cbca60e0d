import { transaction } from '../server/db';
import { insert, records } from '../server/record';
import { openBill } from './openBill';
import { expect, test } from './shop';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

test('a style is found among 10,000 by letters, class and price and put on the bill', async ({
  page,
}) => {
  test.setTimeout(120_000);
  const [style] = records('dres_style', { priceBySku: 0 }, boss);
  const [top] = records('dres_style_class', { parentId: 0 }, boss);
  const [below] = records('dres_style_class', { parentId: top.id }, boss);
  const codepy = 'YNZMCY';
  transaction(() => {
    for (let n = 0; n < 10_000; n += 1) {
      const isWanted = n === 7_000;
      const id = 1_000_000 + n;
      const fields = {
        id,
        tenantSpuId: id,
        code: `Z${n}`,
        name: `羊绒针织毛衣${n}`,
        codepy,
        special: 0,
      };
      const classId = n % 2 ? style.classId : below.id;
      const stdprice1 = isWanted ? 1234 : 100 + (n % 900);
      insert('dres_style', { ...style, ...fields, classId, stdprice1 }, boss);
    }
  });

  await openBill(page);
  const rows = page.getByRole('checkbox');
  await page.getByPlaceholder('名称/款号/拼音').pressSequentially('ynzm');
  await expect(rows.first()).toHaveAccessibleName(/羊绒针织毛衣/);
  await page.getByRole('button', { name: '全部分类' }).click();
  await page.getByRole('checkbox', { name: top.name, exact: true }).click();
  await page.getByRole('button', { name: '筛选' }).click();
  await page.getByRole('textbox', { name: '价格区间 min' }).fill('1200');
  await page.getByText('确定', { exact: true }).click();

  await expect(rows.first()).toHaveAccessibleName(/Z7000/);
  await rows.first().click();
  const quantity = page.getByRole('textbox', { name: /Z7000|羊绒针织毛衣7000 .*数量/ });
  await quantity.click();
  await page.keyboard.type('12');
  await page.getByRole('button', { name: '完成' }).click();
  await expect(page.getByTestId('line')).toHaveText([/^Z7000 .* 12 14808$/]);
});
