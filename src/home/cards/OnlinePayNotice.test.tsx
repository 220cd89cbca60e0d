// @vitest-environment jsdom
import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import { beforeAll, expect, test, vi } from 'vitest';
import type { Session } from '../../../server/core/people/session';
import { insert, saveSetting, update } from '../../../server/core/records/record';
import { ask, openTestShop } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { FlagCode } from '../../finance/onlinePay/FlagCode';
import { KZMessageType } from '../../message/KZMessageType';
import { MessageObsSvc } from '../../message/MessageObsSvc';
import { pushMessageCenter } from '../../message/pushMessageCenter';
import type { LoginRecord } from '../../net/LoginRecord';
import { OnlinePayNotice } from './OnlinePayNotice';

const UNIT = { unitId: 2, shopId: 21 };
const session = UNIT as Session;

/** The shop takes no online payments yet. */
beforeAll(async () => {
  await openTestShop();
  await stores.userStore.saveUser(ask('vx-mdm-rofa-change-unit', UNIT) as LoginRecord);
  stores.commonStore.setUnitId(UNIT.unitId);
  await stores.commonStore.onlinePay.load();
  MessageObsSvc.addNoUIObs();
});

function apply(state: number) {
  const subMchData = { bankName: '招商银行', bankAccountNo: '6225880000001234' };
  return insert('merchant', { state, shopIds: [UNIT.shopId], subMchData }, session);
}

async function hearOfIt() {
  const load = vi.spyOn(stores.commonStore.onlinePay, 'load');
  const bizType = KZMessageType.KZMessageEPaymentResult;
  pushMessageCenter.handleMessage({ msgBean: { bizType } });
  await waitFor(() => expect(load).toHaveBeenCalled());
  await load.mock.results[0].value;
  load.mockRestore();
}

test('a refused application is told until it is accepted, and that is news once', async () => {
  render(<OnlinePayNotice />);
  expect(screen.queryByRole('button')).toBeNull();

  const { id } = apply(FlagCode.Failed);
  await hearOfIt();
  expect((await screen.findByRole('button')).textContent).toContain('在线支付审核失败');

  update('merchant', id, { state: FlagCode.Passed }, session);
  saveSetting('payChannel')({ type: 'CMBC' }, session);
  await hearOfIt();
  const news = await screen.findByText('知道了');
  fireEvent.click(news);
  expect(screen.queryByRole('button')).toBeNull();

  apply(FlagCode.Failed);
  await hearOfIt();
  expect(screen.queryByRole('button')).toBeNull();
});
