import { expect, onTestFinished, test } from 'vitest';
import { registerUnsavedPage } from '../../duo/DuoContextDraft';
import { testStack } from '../../navigation/testStack';
import { ApplySuccessType, leaveAfterApply } from './applySuccess';

const HOME = 'IndexTabScreen';
const DEMANDS = 'ChainTransfersTabScreen';
const SUCCESS = 'ApplyBillSuccessScreen';

function leave(beneath: string[], type: ApplySuccessType, isEdit = false) {
  const stack = testStack([...new Set([HOME, DEMANDS, 'GoodsIndexScreen', ...beneath, SUCCESS])]);
  for (const name of [...beneath, SUCCESS]) stack.push(name);
  leaveAfterApply(stack as never, type, isEdit);
  return stack;
}

test.each([
  ['its list', [DEMANDS, 'ChainTransfersDetailsScreen', 'ApplyGoodsTransferScreen']],
  ['a message', ['ChainTransfersDetailsScreen', 'ApplyGoodsTransferScreen']],
])('who answered a demand that was opened from %s sees the demands', (_name, beneath) => {
  const stack = leave(beneath, ApplySuccessType.Move);
  expect(stack.names()).toEqual([HOME, DEMANDS]);
  expect(stack.getState().routes[1].params).toEqual({ topModeIndex: 1 });
});

test('a requisition leads back to its page or to the lists', () => {
  const lists = 'GoodsIndexScreen';
  const page = 'ApplyGoodsDetailsScreen';
  const { Bill, Move, SumToMove } = ApplySuccessType;
  expect(leave([lists, page], Move).names()).toEqual([HOME, lists, page]);
  expect(leave([lists, page], Bill, true).names()).toEqual([HOME, lists, page]);
  expect(leave([lists, page], Bill).names()).toEqual([HOME, lists]);
  // It was begun elsewhere.
  const anew = leave([], SumToMove);
  expect(anew.names()).toEqual([HOME, lists]);
  expect(anew.getState().routes[1].params).toEqual({ initTabMode: 'ApplyGoodsIndexScreen' });
});

test('a sale for which another shop was asked stays open', () => {
  const sale = 'SaleBillEditor';
  const stack = testStack([HOME, sale, 'ApplyGooodsEditor', SUCCESS, 'GoodsIndexScreen']);
  for (const name of [sale, 'ApplyGooodsEditor', SUCCESS]) stack.push(name);
  const [, { key }] = stack.getState().routes;
  onTestFinished(registerUnsavedPage({ route: { key, name: sale }, hasChanges: () => true }));
  leaveAfterApply(stack as never, ApplySuccessType.Bill);
  expect(stack.names()).toEqual([HOME, sale, 'GoodsIndexScreen']);
});
