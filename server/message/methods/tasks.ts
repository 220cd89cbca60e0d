/*
 * Lists the tasks of the session's shop. `bizTypes` from the form is matched against `bizType`,
 * each title passes through `say`, and EXPORT tasks appear only to the user who created them.
 */
import type { Handlers } from '../../core/forms/handlers';
import { type ListOptions, list } from '../../core/records/record';
import { say } from '../../core/texts/say';

const ofShop: ListOptions = {
  each: (task) => ({ ...task, title: say(task.title) }),
  ignore: ['bizTypes'],
  where: ({ bizTypes }) => (bizTypes ? { bizType: bizTypes } : {}),
  // Files hold what only who asked for them may see.
  conditions: (_form, { shopId, userId }) => [
    ['shopId = ?', shopId],
    [
      `(json_extract(data, '$.bizType') <> 'EXPORT' OR json_extract(data, '$.createdBy') = ?)`,
      userId,
    ],
  ],
};

export default {
  'vx-job-vxOnceJobInfoDubbo-listV1': list('task', ofShop),
} satisfies Handlers;
