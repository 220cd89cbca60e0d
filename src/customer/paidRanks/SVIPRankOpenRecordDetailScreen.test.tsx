// @vitest-environment jsdom
import { act, fireEvent, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { get, records, update } from '../../../server/core/records/record';
import { ask, openTestShop } from '../../bill/testShop';
import { PopupHost } from '../../components/popup/PopupHost';
import { Toast } from '../../components/popup/Toast';
import { renderPages } from '../../navigation/renderPages';
import { SVIPRankOpenRecordDetailScreen } from './SVIPRankOpenRecordDetailScreen';

vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));

const SESSION = { unitId: 1, shopId: 11, userId: 101, id: '', isBoss: true, origin: '' };

test('who would cancel another shop’s sale of a rank hears it before he is asked anything', async () => {
  await openTestShop();
  const [{ id: compId }] = records('sc_user_cust', { flag: 1 }, SESSION);
  const [{ id: accountId }] = records('account', { shopId: 11, flag: 1, chanId: 1 }, SESSION);
  const rank = { name: '金卡', price: 100, effectiveMonths: 1, benefits: { discount: 0.9 } };
  const { val: svipId } = ask('vx-rofa-svip-save', rank);
  const { val: orderId } = ask('vx-rofa-svipBill-saveBill', {
    main: { compId, svipId, price: 100, shopId: 11, hashkey: 'rank' },
    payways: [{ typeId: 1, accountId, money: 100, payFlag: 1, tallyType: 1 }],
  });
  update('svipBill', orderId, { shopId: 12 }, SESSION);
  const say = vi.spyOn(Toast, 'show');
  const question = vi.spyOn(PopupHost, 'show');
  const ref = await renderPages({ Home: null, SVIPRankOpenRecordDetailScreen });
  act(() => ref.navigate('SVIPRankOpenRecordDetailScreen', { orderId }));
  fireEvent.click(await screen.findByRole('button', { name: '作废' }));
  await vi.waitFor(() => expect(say.mock.lastCall?.[0]).toContain('请切换到该门店'));
  expect(question).not.toHaveBeenCalled();
  expect(get('svipBill', orderId, SESSION).flag).toBe(1);
});
