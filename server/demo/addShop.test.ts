import { randomUUID } from 'node:crypto';
import { afterEach, expect, test } from 'vitest';
import { Features } from '../../src/core/rights/Features';
import { saveParam } from '../core/params';
import type { Form } from '../core/people/session';
import { closeDb, openDb } from '../core/records/db';
import { total } from '../core/records/ledger';
import { records } from '../core/records/record';
import { AMONG_SHOPS } from '../staff/demoPositions';
import { logIn } from '../testShop';
import { addShop } from './addShop';
import { beginOwnShop } from './ownShop';

afterEach(closeDb);

const PHONE = '612000222';

test('the owner of a shop opens another one, which sells from the first day with its own drawer', () => {
  openDb(':memory:');
  const shop = { name: 'Luz', phone: PHONE, language: 'es', currency: 'EUR' } as const;
  const owner = logIn(PHONE, beginOwnShop(shop));
  const session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
  saveParam('shop', 11, 'sales_use_lastsaleprice', '1', session);
  const clerksRights = () => {
    const [clerk] = records('role', {}, session).filter(({ code }) => code === 'clerk');
    return clerk.funcs.map(({ id }: Form) => id);
  };
  expect(clerksRights()).not.toContain(Features.transferIn.in);
  const { val: scarf } = owner.ask('vx-dres-saveGoods', {
    spuCommonDto: { name: 'Bufanda', code: 'B1', stdprice1: 20 },
    spuExtraDto: { colorIds: '1', sizeIds: '8' },
  });
  owner.ask('vx-act-saveFull', {
    actName: '10 % menos',
    shopIds: '11',
    spuRange: 1,
    startDate: '2020-01-01 00:00:00',
    endDate: '2199-12-31 23:59:59',
    ruleType: 2,
    execVal: { execType: 22, execOther: [{ num: '100', value: '10' }] },
  });
  // Another start with the same name adds nothing.
  for (const _start of [1, 2]) addShop('Calle Mayor');

  expect(clerksRights()).toEqual(expect.arrayContaining(AMONG_SHOPS));

  const { rows: shops } = owner.ask('vx-mdm-org-shop-list-by-device');
  expect(shops.map(({ name }: Form) => name)).toEqual(['Luz', 'Calle Mayor']);
  const { unitId, id: shopId } = shops[1];
  expect(owner.ask('vx-mdm-rofa-change-unit', { unitId, shopId }).shopName).toBe('Calle Mayor');
  const goods = owner.ask('vx-dres-spu-list', { flag: 1 }).rows;
  expect(goods.map(({ id }: Form) => id)).toEqual([Number(scarf)]);

  const details = [{ tenantSpuId: scarf, num: 1, realPrice: 149 }];
  const { rows } = owner.ask('vx-config-loadFullReductionResult', { details });
  expect(rows).toMatchObject([{ actMoney: 10 }]);
  const accounts = (id: number) =>
    owner.ask('vx-fin-acct-list-by-tenantReal', { shopId: id }).rows as Form[];
  const names = [11, shopId].map((id) => accounts(id).map(({ name }) => name));
  expect(names[1]).toEqual(names[0]);
  const [drawer] = accounts(shopId);
  const { val } = owner.ask('vx-dres-saveGoods', {
    spuCommonDto: { name: 'Abrigo', code: 'A1', stdprice1: 149, purPrice: 60 },
    spuExtraDto: { colorIds: '1', sizeIds: '8' },
  });
  const line = { tenantSpuId: Number(val), colorId: 1, sizeId: 8, num: 1, price: 149 };
  owner.ask('vx-rofa-saveBill', {
    isPend: 0,
    main: { hashKey: randomUUID(), shopId, compId: 0, totalNum: 1, totalMoney: 149 },
    details: [{ ...line, realPrice: 149, money: 149 }],
    payways: [{ typeId: 1, accountId: drawer.id, money: 149, payFlag: 1, tallyType: 1 }],
    fin: { balance: 0 },
  });
  expect([total('account', drawer.id), total('account', accounts(11)[0].id)]).toEqual([149, 0]);
});
