/*
 * Checks which plan a quick check ends up with when it is started again. The earlier plan comes
 * back after a lost answer or while it is still empty, and a later one is made once the earlier
 * has been cancelled.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { CheckApi } from './CheckApi';
import { CheckPlanDetailStore } from './CheckPlanDetailStore';
import { startQuickCheck } from './startQuickCheck';

beforeAll(() => openTestShop());

/** Gives the plan that the server has made all the same. */
async function loseAnswer() {
  // Kept before the spy takes its place, so that the mock can still reach the real function.
  const save = CheckApi.saveCheckPlan;
  let made = 0;
  vi.spyOn(CheckApi, 'saveCheckPlan').mockImplementationOnce(async (params) => {
    // The real save finishes before the error is thrown: the plan exists, though the caller only
    // sees a failure.
    made = (await save(params)).data.val;
    throw new Error('timeout');
  });
  await expect(startQuickCheck()).rejects.toThrow('timeout');
  return made;
}

test('a quick check that lost its answer goes on at once, but not after its plan has ended', async () => {
  const first = await loseAnswer();
  expect((await startQuickCheck()).val).toBe(first);
  const second = await loseAnswer();
  await new CheckPlanDetailStore(second).cancel();
  expect((await startQuickCheck()).val).toBeGreaterThan(second);
});

test('an empty plan of the same person is used again', async () => {
  const { val } = await startQuickCheck();
  expect((await startQuickCheck()).val).toBe(val);
  await new CheckPlanDetailStore(val).cancel();
  expect((await startQuickCheck()).val).toBeGreaterThan(val);
});
