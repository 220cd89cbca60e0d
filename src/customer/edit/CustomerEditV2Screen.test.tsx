// @vitest-environment jsdom
import { act, cleanup, fireEvent, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { renderPages } from '../../navigation/renderPages';
import { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { CustomerApiSvc } from '../CustomerApiSvc';
import { CustomerEditV2Screen } from './CustomerEditV2Screen';

// It follows a phone's keyboard, and there is none here.
vi.mock('react-native-keyboard-controller', async () => {
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardStickyView: ScrollView };
});

beforeAll(() => openTestShop());
afterEach(cleanup);

test('nobody who types a name is stopped by a lost answer about others who have it', async () => {
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  const lost = new KZError(NetErrorType.UnknownError, 'Network Error');
  const check = vi.spyOn(CustomerApiSvc, 'customerUniquenessCheck').mockRejectedValue(lost);
  const ref = await renderPages({ Home: null, CustomerEditV2Screen } as never);
  act(() => ref.navigate('CustomerEditV2Screen'));
  const name = await screen.findByRole('textbox', { name: '名称' });
  fireEvent.focus(name);
  fireEvent.change(name, { target: { value: '林小满' } });
  fireEvent.blur(name);
  await waitFor(() => expect(check).toHaveBeenCalled());
  await act(async () => undefined);
  expect(alert).not.toHaveBeenCalled();
});
