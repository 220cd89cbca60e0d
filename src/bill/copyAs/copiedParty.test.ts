import { beforeAll, expect, test, vi } from 'vitest';
import { records, update } from '../../../server/core/records/record';

import { AppAlert } from '../../components/popup/AppAlert';
import { stores } from '../../core/stores';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { GoodsSvc } from '../../db/GoodsSvc';
import type { BillFullRecord } from '../details/BillFullRecord';
import { copyBill } from '../details/copyBill';
import type { SaleEditorStore } from '../sale/SaleEditorStore';
import { openTestShop } from '../testShop';
import { BillCopyAsOptions } from './BillCopyAsOptions';
import { copyBillAs } from './copyBillAs';

let sale: SaleEditorStore;
const navigate = vi.fn();
const navigation = { navigate } as never;

beforeAll(async () => {
  sale = await openTestShop();
  vi.spyOn(AppAlert, 'alert').mockImplementation((_title, _text, buttons) => {
    buttons?.at(-1)?.onPress?.();
  });
});

type People = 'sc_user_cust' | 'sc_org_supp' | 'hr_staff';

/** Somebody of the shop who is stopped, which the device knows. */
async function stopped(kind: People, isMeant = (_id: number) => true) {
  const { unitId, shopId, userId } = stores.commonStore;
  const session = { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
  const [{ id }] = records(kind, { flag: 1 }, session).filter((one) => isMeant(one.id));
  update(kind, id, { flag: 0 }, session);
  await DbSyncSvc.execTask(kind, true);
  return id;
}

async function billOf(main: object) {
  const [{ spuID: tenantSpuId, colorID: colorId, sizeID: sizeId }] =
    await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  const line = { tenantSpuId, colorId, sizeId, num: 1, price: 1, realPrice: 1, money: 1 };
  return { main: { id: 1, ...main }, details: [line] } as unknown as BillFullRecord;
}

test('a copied sale is nobody’s, and costs what others pay, once its customer was stopped; who has left doesn’t sell it', async () => {
  const compId = await stopped('sc_user_cust');
  const ownerId = await stopped('hr_staff', (id) => id !== stores.commonStore.userId);
  await copyBill(await billOf({ compId, ownerId, ownerIds: `${ownerId}` }), navigation);
  await sale.loadEditor(navigate.mock.lastCall?.[1].data, 'add');
  expect(sale.customer).toBeNull();
  expect(sale.staff?.id).toBe(stores.commonStore.userId);
  expect(sale.detailItems[0].realPrice).toBeGreaterThan(1);
  expect(AppAlert.alert).toHaveBeenCalledOnce();
});

test('whoever takes up what somebody had put aside who has left sells it', async () => {
  const ownerId = await stopped('hr_staff', (id) => id !== stores.commonStore.userId);
  const suspended = await billOf({ ownerId, ownerIds: `${ownerId}` });
  await sale.loadEditor(suspended as never, 'pending');
  expect(sale.staff?.id).toBe(stores.commonStore.userId);
  // A saved bill stays his.
  await sale.loadEditor(suspended as never, 'edit');
  expect(sale.staff?.id).toBe(ownerId);
});

test('a copied purchase has no supplier who was stopped', async () => {
  const compId = await stopped('sc_org_supp');
  const options = { keepsParty: true };
  await copyBillAs(BillCopyAsOptions.PURCHASE_BILL, await billOf({ compId }), navigation, options);
  expect(navigate.mock.lastCall?.[1].data.main).toMatchObject({ copyOf: 1, compId: 0 });
});
