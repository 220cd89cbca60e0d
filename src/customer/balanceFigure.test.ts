import { beforeAll, expect, test, vi } from 'vitest';
import { openTestShop } from '../bill/testShop';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { t } from '../core/texts/i18n';
import { balanceFigure, balanceInWords } from './balanceFigure';
import { TargetType } from './TargetType';

beforeAll(() => openTestShop());

test.each([
  ['a customer in debt', TargetType.customer, -54.8, true, '欠款 ¥54.80', '欠款 ¥54.80'],
  [
    'a supplier whom the shop owes',
    TargetType.supplier,
    -838.2,
    true,
    '欠款 ¥838.20',
    '欠款 ¥838.20',
  ],
  ['a customer in credit', TargetType.customer, 20, true, '余额 ¥20.00', '¥20.00'],
  ['a debt for who may not see it', TargetType.customer, -54.8, false, '余额 ***', '***'],
])('%s', (_name, party, balance, isSeen, figure, words) => {
  vi.spyOn(PermissionSvc, 'hasGeneralPermission').mockReturnValue(isSeen);
  const { title, value } = balanceFigure(balance, party);
  expect([`${t(title)} ${value}`, balanceInWords(balance, party)]).toEqual([figure, words]);
});
