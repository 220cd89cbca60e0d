import { expect, test } from 'vitest';
import { testStack } from '../navigation/testStack';
import {
  captureScanOrderCompletion,
  finishScanOrderCompletion,
  isScanOrderOriginActive,
  pushScanOrderScreen,
} from './ScanOrderCompletion';

const names = ['Home', 'Orders', 'Paying', 'Success'];

test('a scanned order ends on the very screen from which it was started', () => {
  const stack = testStack(names);
  expect(captureScanOrderCompletion(stack, stack.getState().routes[0].key)).toBeUndefined();

  stack.push('Orders');
  stack.push('Paying');
  const scanOrderCompletion = captureScanOrderCompletion(stack, stack.getState().routes[2].key);
  pushScanOrderScreen(stack, 'Orders', { scanOrderCompletion });
  pushScanOrderScreen(stack, 'Success', { scanOrderCompletion });
  expect(stack.names()).toEqual(['Home', 'Orders', 'Paying', 'Orders', 'Success']);

  expect(finishScanOrderCompletion(testStack(names), scanOrderCompletion)).toBe(false);
  expect(finishScanOrderCompletion(stack, scanOrderCompletion)).toBe(true);
  expect(stack.names()).toEqual(['Home', 'Orders']);
  expect(isScanOrderOriginActive(stack, scanOrderCompletion)).toBe(true);

  stack.navigate('Home');
  expect(finishScanOrderCompletion(stack, scanOrderCompletion)).toBe(false);
});

test('without such an order the screen opens as usual', () => {
  const stack = testStack(names);
  stack.push('Success');
  stack.push('Paying');
  pushScanOrderScreen(stack, 'Success', {});
  expect(stack.names()).toEqual(['Home', 'Success']);
});
