// @vitest-environment jsdom
import { cleanup, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { renderPages } from '../../navigation/renderPages';
import { EPaymentIDCardScreen } from './EPaymentIDCardScreen';
import { EPaymentStore } from './EPaymentStore';
import { merchantApi } from './merchantApi';

// It follows a phone's keyboard, and there is none here.
vi.mock('react-native-keyboard-controller', async () => {
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardStickyView: ScrollView };
});

beforeAll(() => openTestShop());
afterEach(cleanup);

test.each(['长期', '长期有效'])(
  'an identity card that says %s is taken as it is read, and as it is entered',
  async (said) => {
    const store = new EPaymentStore();
    const data = { name: '李木子', id: '330100199001010017', validDate: `2018.03.12-${said}` };
    vi.spyOn(merchantApi, 'identifyIDCard').mockResolvedValue({ code: 0, data } as never);
    await store.readIdCard();
    const ref = await renderPages({ Home: null, EPaymentIDCardScreen });
    ref.navigate('EPaymentIDCardScreen', { store });
    const forever = await screen.findByRole('switch', { name: '长期有效' });
    expect(screen.getAllByText('长期有效')).toHaveLength(2);
    fireEvent.click(forever);
    expect(store.subMchData.ownerIdCardValid).toBe('');
    await vi.waitFor(() => expect(screen.getAllByText('长期有效')).toHaveLength(1));
    fireEvent.click(forever);
    expect(store.subMchData.ownerIdCardValid).toBe('长期');
  },
);
