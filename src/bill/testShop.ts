import { runInAction } from 'mobx';
import { onTestFinished, vi } from 'vitest';
import { call } from '../../server/call';
import { records, update } from '../../server/core/records/record';
import type { Kind } from '../../server/core/records/recordFields';
import { demoLogins } from '../../server/demo/seed';
import { saveKey } from '../../server/testShop';
import { AppAlert } from '../components/popup/AppAlert';
import { CommonStore } from '../core/CommonStore';
import { ParameterSvc } from '../core/parameters/ParameterSvc';
import { ParameterOwner, parameterCodes, parameterFields } from '../core/parameters/parameters';
import { RightsSvc } from '../core/rights/RightsSvc';
import { stores } from '../core/stores';
import { setupLogger } from '../core/usage/AppLogger';
import { DbSvc } from '../db/DbSvc';
import { DbSyncSvc } from '../db/DbSyncSvc';
import { AccountsStore } from '../finance/AccountsStore';
import { PriceTypeStore } from '../goods/prices/PriceTypeStore';
import { GoodPropsStore } from '../goods/props/GoodPropsStore';
import type { LoginRecord } from '../net/LoginRecord';
import { startTestServer } from '../net/testServer';
import { UserStore } from '../net/UserStore';
import { ShopManageStore } from '../staff/shops/ShopManageStore';
import { SaleEditorStore } from './sale/SaleEditorStore';

type Fields = Record<string, unknown>;

/** Asks the server past the application, to prepare a case or to look at its outcome. */
export function ask(apiKey: string, jsonParam: Fields) {
  const sessionId = stores.userStore.user?.sessionId;
  const form = { jsonParam: JSON.stringify(jsonParam), ...saveKey(apiKey, jsonParam) };
  const reply = call({ apiKey, sessionId, ...form }, 'http://shop.test');
  if (reply.code) throw new Error(reply.msg);
  return reply.data;
}

/** For cases that begin without what the demonstration shop has of a kind. */
export function removeAll(kind: Kind) {
  const { unitId, shopId, userId } = stores.commonStore;
  const session = { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
  for (const { id } of records(kind, {}, session)) update(kind, id, { flag: -1 }, session);
}

/** Another till stops the account, until the test ends, and this one doesn't hear of it. */
export function stopUnheard(id: number) {
  const { accountsStore } = stores;
  const defaultFlag = accountsStore.getAccountInfo(id)?.defaultFlag;
  ask('vx-fin-acct-disable', { id });
  onTestFinished(async () => {
    ask('vx-fin-acct-enable', { id });
    if (defaultFlag) ask('vx-fin-acct-update-default', { id, defaultFlag });
    await accountsStore.refresh();
  });
}

export async function stopElsewhere(id: number) {
  stopUnheard(id);
  await stores.accountsStore.refresh();
}

async function loadParameters() {
  const { commonStore } = stores;
  const { shopId, unitId } = commonStore;
  const [unit, shop] = await Promise.all([
    ParameterSvc.ofUnit({ codes: parameterCodes('unit').join(), ownerId: unitId }),
    ParameterSvc.ofShop({ codes: parameterCodes('shop').join(), ownerId: shopId }),
  ]);
  runInAction(() => {
    commonStore.businessParams = unit.data;
    commonStore.systemParam = shop.data;
    Object.assign(
      commonStore,
      parameterFields(parameterCodes('unit'), unit.data),
      parameterFields(parameterCodes('shop'), shop.data),
    );
  });
}

export async function loadRights() {
  const { commonStore, userStore } = stores;
  const [functions, generals] = await Promise.all([
    RightsSvc.features({ productType: 8, termCap: 12 }),
    RightsSvc.generals({ jsonParam: { roleId: userStore.user?.roleIds } }),
  ]);
  runInAction(() => {
    commonStore.features = functions.data.rows ?? [];
    commonStore.generals = generals.data.rows ?? [];
  });
}

/** Whatever a dialogue asks, somebody presses the button that begins so. */
export function answerWith(beginning: string) {
  const asked = vi.spyOn(AppAlert, 'alert').mockClear();
  return asked.mockImplementation((_title, _message, buttons) => {
    buttons?.find(({ text }) => text?.startsWith(beginning))?.onPress?.();
  });
}

/** From now on the shop works by these parameters, on the server and here. */
export function setParameters(values: Record<string, string>) {
  const { shopId, unitId } = stores.commonStore;
  for (const [code, val] of Object.entries(values)) {
    const isUnit = parameterCodes('unit').includes(code);
    const ownerKind = ParameterOwner[isUnit ? 'unit' : 'shop'];
    const ownerId = isUnit ? unitId : shopId;
    const data = [{ code, val, domainKind: 'business', ownerId }];
    ask('vx-config-saveSystemParam', { ownerKind, data });
  }
  return loadParameters();
}

/** The boss, who needs no rights, is logged in to the demonstration shop. */
export const openTestShop = () => logIn(demoLogins[0].account);

/** Somebody else is, who may do and see what his positions allow, and these things as well. */
export async function openTestShopAs(mobile: string, ...rights: string[]) {
  await logIn(mobile);
  const { unitId, shopId, userId } = stores.commonStore;
  const session = { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
  const added = rights.map((id) => ({ id }));
  for (const { id, funcs } of records('role', { ids: stores.userStore.user?.roleIds }, session)) {
    if (added.length) update('role', id, { funcs: [...funcs, ...added] }, session);
  }
  await loadRights();
}

function logIn(mobile: string) {
  setupLogger();
  startTestServer();
  return enterTestShop(mobile);
}

/** Somebody logs in to the shop that is open, on a device of his own. Its goods and customers are there then. */
export async function enterTestShop(mobile: string) {
  stores.commonStore = new CommonStore();
  stores.userStore = new UserStore();
  stores.accountsStore = new AccountsStore();
  stores.shopManageStore = new ShopManageStore();
  stores.priceTypeStore = new PriceTypeStore();
  stores.goodPropsStore = new GoodPropsStore();
  const [{ password }] = demoLogins;
  const user = ask('vx-mdm-rofa-loginByPassword', { mobile, password }) as LoginRecord;
  await stores.userStore.saveUser(user);
  stores.commonStore.setUnitId(user.unitId);
  await Promise.all([
    loadParameters(),
    stores.accountsStore.loadAccountsList(),
    stores.commonStore.onlinePay.load(),
    stores.priceTypeStore.getPriceItems(),
    DbSvc.getInstance().init(),
  ]);
  await DbSyncSvc.execTasks(['dres_style', 'dres_style_detail', 'sc_dict', 'sc_user_cust'], true);
  stores.saleEditorStore = new SaleEditorStore();
  return stores.saleEditorStore;
}
