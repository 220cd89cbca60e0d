import { expect, test, vi } from 'vitest';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { receiverOf } from './StoredPayCodeState';

test('who may not see customers’ numbers learns none from the code for their money', () => {
  const may = vi.spyOn(PermissionSvc, 'hasPermission').mockReturnValue(false);
  expect(receiverOf('13912345678')).toBe('***5678');
  may.mockReturnValue(true);
  expect(receiverOf('13912345678')).toBe('13912345678');
});
