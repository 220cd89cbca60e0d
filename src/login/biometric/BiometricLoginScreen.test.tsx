// @vitest-environment jsdom
import { cleanup, fireEvent, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { AppStorage } from '../../core/AppStorage';
import { Base64 } from '../../core/Base64';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { renderPages } from '../../navigation/renderPages';
import { BiometryTypes, biometrics } from '../../platform/biometrics';
import { STORAGE_AGREEMENT_KEY } from '../LoginStore';
import { VerifyCodeLoginScreen } from '../VerifyCodeLoginScreen';
import { BiometricLoginScreen } from './BiometricLoginScreen';
import { faceIDStoreInstance } from './FaceIDStore';

afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
});

test.each([
  [
    'whoever types his number first',
    { CodeStack: VerifyCodeLoginScreen, FaceIdStack: BiometricLoginScreen },
  ],
  [
    'who is offered his face at once, and types a number instead,',
    { FaceIdStack: BiometricLoginScreen, CodeStack: VerifyCodeLoginScreen },
  ],
])('%s logs in with his face all the same', async (_who, pages) => {
  await openTestShop();
  stores.fetchAhead = async () => undefined;
  vi.spyOn(biometrics, 'isAuthAvailable').mockResolvedValue({
    available: true,
    biometryType: BiometryTypes.FaceID,
  });
  const recognise = vi
    .spyOn(biometrics, 'authWithBiometric')
    .mockReturnValue(new Promise(() => {}));
  await faceIDStoreInstance.getSysFaceIDState();
  await faceIDStoreInstance.handleSaveFaceInfo(true, Base64.encode('Quillo2026'), true);
  await AppStorage.save({ key: STORAGE_AGREEMENT_KEY, data: true });

  await renderPages(pages, { keepsBeneath: true });
  const others = screen.queryByText(t('loginByAccount'));
  if (others) fireEvent.click(others);
  // The field shows the number in groups, and hands it over like that.
  const field = screen.getByPlaceholderText(t('inputPhoneNumber'));
  fireEvent.change(field, { target: { value: '138 0000 0001' } });
  fireEvent.click(await screen.findByText(t('loginByFace')));
  await vi.waitFor(() => expect(recognise).toHaveBeenCalled());
});
