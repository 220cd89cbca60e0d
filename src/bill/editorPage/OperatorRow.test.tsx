// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { CommonStore } from '../../core/CommonStore';
import { RoleParamKeys } from '../../core/parameters/RoleParamKeys';
import { stores } from '../../core/stores';
import { OperatorRow } from './OperatorRow';

/**
 * `onNew` is the right that counts for a bill not yet saved, `onEdit` the one for a saved bill.
 */
const { MODIFY_SALE_BILL_OWNER: onNew, MODIFY_SALE_BILL_OWNER_ON_EDIT: onEdit } = RoleParamKeys;

beforeAll(() => {
  stores.commonStore = new CommonStore();
});
afterEach(cleanup);

// Each bill is tried with one right refused by '0' while the other is absent. An absent right
// counts as given, and refusing the other kind changes nothing. A payment is open even with both
// refused.
test.each([
  ['a new bill', {}, { [onEdit]: '0' }, true],
  ['a new bill', {}, { [onNew]: '0' }, false],
  ['a saved bill', { isSaved: true }, { [onNew]: '0' }, true],
  ['a saved bill', { isSaved: true }, { [onEdit]: '0' }, false],
  ['a payment', { isPayment: true }, { [onNew]: '0', [onEdit]: '0' }, true],
])('who made %s (%j) is chosen by a position with %j: %s', (_what, props, params, isOffered) => {
  stores.commonStore.roleParams = params;
  const navigate = vi.fn();
  const navigation = { navigate } as never;
  render(<OperatorRow navigation={navigation} name="王小燕" onSelect={vi.fn()} {...props} />);
  fireEvent.click(screen.getByText('王小燕'));
  // Without the right the cell gets no `onPress`, so the click passes without opening the
  // selection.
  expect(navigate).toHaveBeenCalledTimes(isOffered ? 1 : 0);
});
