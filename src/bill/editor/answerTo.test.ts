// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { Toast } from '../../components/popup/Toast';
import type { ServerResponse } from '../../net/NetClient';
import { SavedRecordSvc } from '../../net/SavedRecordSvc';
import { timers } from '../../platform/timers';
import { answerTo } from './answerTo';
import type { SaveReply } from './BillApiSvc';

test('once a late answer is there, nobody waits to hear whether the bill is saved', async () => {
  vi.spyOn(timers, 'sleep').mockResolvedValue();
  const find = vi.spyOn(SavedRecordSvc, 'find').mockReturnValue(new Promise(() => undefined));
  const endLoading = vi.spyOn(Toast, 'endLoading');
  let answer = (_late: ServerResponse<SaveReply>) => {};
  const save = new Promise<ServerResponse<SaveReply>>((resolve) => {
    answer = resolve;
  });
  const answered = answerTo(save, { hashKey: 'slow' } as never);
  await vi.waitFor(() => expect(find).toHaveBeenCalled());
  answer({ data: { val: 1, billNo: 'XS1', ver: 1 } });
  expect((await answered).data.billNo).toBe('XS1');
  expect(endLoading).toHaveBeenCalled();
});
