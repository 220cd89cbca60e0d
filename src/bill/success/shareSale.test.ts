// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { records } from '../../../server/core/records/record';
import { updateLanguage } from '../../core/texts/i18n';
import { ask, openTestShop } from '../testShop';
import { SaleShareSheet } from './SaleShareSheet';
import { shareSale } from './shareSale';

const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

test('a sale is shared as its paper and the address of its ticket, whether its customer is known or not', async () => {
  await openTestShop();
  await updateLanguage('en');
  const show = vi.spyOn(SaleShareSheet, 'show').mockReturnValue({ close: async () => {} });
  const [{ id: known }] = records('sc_user_cust', { flag: 1 }, BOSS);
  const [{ id: accountId }] = records('account', { shopId: 11, name: '现金' }, BOSS);
  const [{ tenantSpuId, colorId, sizeId }] = records('dres_style_detail', {}, BOSS);
  for (const compId of [0, known]) {
    const line = { tenantSpuId, colorId, sizeId, num: 1, price: 10, realPrice: 10, money: 10 };
    const { val } = ask('vx-rofa-saveBill', {
      isPend: 0,
      main: { compId, totalMoney: 10, totalNum: 1, hashKey: `shared ${compId}` },
      details: [line],
      payways: [{ typeId: 1, accountId, money: 10, payFlag: 1, tallyType: 1 }],
      fin: {},
    });
    const { main } = ask('vx-rofa-getBillFull', { id: val, isPend: 0 });
    await shareSale(main);
    expect(show).toHaveBeenLastCalledWith({
      paper: expect.stringMatching(/^<svg/),
      link: {
        title: expect.stringContaining(` · Sale ${main.billNo} · `),
        url: expect.stringMatching(/\/web\/eTicket\?ticket=[\w-]{36}$/),
      },
      miniProgram: expect.any(Function),
    });
  }
});
