/*
 * Checks what the shop's payment entry says at each stage of its application. Every row lays its
 * fields over the `onlinePay` of a fresh store, adds parameters where it has some, and compares
 * the description, the presence of a prompt and the title of the progress.
 */
import { runInAction } from 'mobx';
import { beforeEach, expect, test } from 'vitest';
import type { LoginRecord } from '../../net/LoginRecord';
import { UserStore } from '../../net/UserStore';
import { CommonStore } from '../CommonStore';
import { stores } from '../stores';
import { EPayApplyStatus } from './ePayStates';
import type { OnlinePay } from './OnlinePay';

beforeEach(() => {
  stores.commonStore = new CommonStore();
  stores.userStore = new UserStore();
  // The row with several merchants needs a user who counts as boss, or its description would be
  // that of an open account.
  stores.userStore.saveUser({ roleCodes: 'gm' } as LoginRecord);
});

const { WRITING, APPLYING, FAIL } = EPayApplyStatus;
const SEVERAL = { systemParam: { use_multi_merchant: '1' } };
const CLOSED = { tenantParams: { rofa_close_scan_pay: '1' } };

test.each<[string, Partial<OnlinePay>, string, boolean, object?]>([
  ['not begun', {}, '开通收款账户', false],
  ['being written', { applyStatus: WRITING }, '开通收款账户', true],
  ['under review', { applyStatus: APPLYING }, '审核中', false],
  ['refused', { applyStatus: FAIL }, '审核未通过', true],
  ['open', { applyStatus: FAIL, isOpen: true }, '已开通', false],
  ['open with several merchants', { isOpen: true }, '商户管理', false, SEVERAL],
  ['closed by the shop', { applyStatus: WRITING }, '开通收款账户', false, CLOSED],
])('online payment that is %s', (_state, fields, description, isUnfinished, parameters) => {
  const { onlinePay } = stores.commonStore;
  runInAction(() => {
    Object.assign(onlinePay, fields);
    // This replaces a whole map of parameters, not single codes; rows without parameters pass
    // undefined, which `Object.assign` skips.
    Object.assign(stores.commonStore, parameters);
  });
  expect(onlinePay.description).toBe(description);
  expect(Boolean(onlinePay.prompt)).toBe(isUnfinished);
  const isUnderReview = description === '审核中';
  // Only under review do the two part: there is progress to show, but nothing to prompt for.
  expect(onlinePay.progress?.title).toBe(
    isUnderReview ? '扫码收款：审核中' : onlinePay.prompt?.title,
  );
});
