// @vitest-environment jsdom
import { cleanup, fireEvent, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { insert, records } from '../../../server/core/records/record';
import { sessionOf } from '../../../server/everyForm';
import { openTestShop } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { renderPages } from '../../navigation/renderPages';
import { CouponsListScreen } from './CouponsListScreen';

// Its source is for the bundler alone.
vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));

beforeAll(() => openTestShop());
afterEach(cleanup);

test('whoever stops all coupons stops those to which he hasn’t scrolled, too', async () => {
  const owner = sessionOf('13800000001');
  const inForce = () => records('coupon', { flag: 1 }, owner);
  const [{ id: _id, ...coupon }] = inForce();
  for (let count = 0; count < 30; count += 1) insert('coupon', coupon, owner);
  await renderPages({ CouponsListScreen });
  fireEvent.click(await screen.findByText('批量停用'));
  fireEvent.click(screen.getByRole('checkbox', { name: '全选' }));
  await screen.findByText(/\b3\d\b/);
  vi.spyOn(AppAlert, 'alert').mockImplementation((_title, _message, buttons) =>
    buttons?.at(-1)?.onPress?.(),
  );
  fireEvent.click(screen.getByRole('button', { name: '停用' }));
  await waitFor(() => expect(inForce()).toEqual([]));
});
