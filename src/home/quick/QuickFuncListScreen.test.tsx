// @vitest-environment jsdom
import { screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { renderPages } from '../../navigation/renderPages';
import { QuickFuncListScreen } from './QuickFuncListScreen';
import { QuickFuncStore } from './QuickFuncStore';

test('who only sees suppliers isn’t asked to pay them', async () => {
  await openTestShop();
  stores.quickFuncStore = new QuickFuncStore();
  const rights = vi.spyOn(PermissionSvc, 'hasPermission');
  rights.mockImplementation((right) => right !== Features.provider.payingMoney);
  await renderPages({ QuickFuncListScreen });
  await screen.findByText(t('moneyAccounts'));
  expect(screen.queryByText(t('paySuppliers'))).toBeNull();
});
