import { TaskStatus } from '../../src/components/guide/newbie/newbieTaskSteps';
import { UserBizParamKeys } from '../../src/core/parameters/UserParamKeys';
import { saveParam } from '../core/params';
import { insert } from '../core/records/record';
import type { Unit } from './seedUnit';

/** The head office of a chain would like to see the reports of a business. */
export function askForReports({ session, shops }: Unit) {
  const chain = { chainName: '童衣汇总部', chainUniCode: 'TYH001' };
  insert('reportRequest', { ...chain, shopIds: shops.map(({ id }) => id) }, session);
}

/** The owner is new to the till, and has done three of the first jobs. His shop comes first. */
export function seedFirstSteps({ session }: Unit, userId: number) {
  saveParam('user', userId, UserBizParamKeys.rofa_need_beginner_task, '1', session);
  for (const code of ['useScanPay', 'functionSettings', 'generalSettings']) {
    insert('beginnerTask', { userId, code, state: TaskStatus.Completed }, session);
  }
}
