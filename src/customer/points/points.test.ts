import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { testControl } from '../../../server/core/testControl';
import { localAdapter } from '../../../server/testShop';
import { ask, openTestShop, setParameters } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { NetClient } from '../../net/NetClient';
import { ScoreCleanupConflict, ScoreCleanupSvc } from './ScoreCleanupSvc';
import { ScoreExpireStore } from './ScoreExpireStore';
import { ScoreRuleSettingsStore } from './ScoreRuleSettingsStore';
import { CellType, RuleLimitType } from './ScoreRuleTypes';
import { ScoreSDeductionEditStore } from './ScoreSDeductionEditStore';
import { ScoreStore } from './ScoreStore';
import { formatScoreSaveFailure, presentCleanupConflict } from './scorePrompts';
import { scoreRuleApi } from './scoreRuleApi';
import { signature } from './signature';

const SAVE = 'vx-score-rule-scoreRule-saveRuleFromMeta';
const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();

beforeAll(async () => {
  await openTestShop();
  testControl.start(true);
  NetClient.setRequestConfig({ adapter: localAdapter });
});

let store: ScoreStore;
let settings: ScoreRuleSettingsStore;
beforeEach(async () => {
  testControl.reset();
  alert.mockClear();
  store = new ScoreStore();
  settings = new ScoreRuleSettingsStore(store);
  await store.load({ silent: true });
});

const busy = t('scoreExpireBusy');

test('an earning rule that couldn’t be saved lets nothing else through until it is', async () => {
  await expect(settings.saveEarnRule(21, 0, 5)).rejects.toThrow(t('inputThanZeroValue'));
  expect(store.failedEarnRule).toBeNull();
  await expect(settings.retryEarnRule()).rejects.toThrow(t('scoreExpireConfigInvalid'));

  testControl.set(SAVE, { refuse: '没有网络', times: 1 });
  await expect(settings.saveEarnRule(23, 10, 1)).rejects.toThrow('没有网络');
  await expect(settings.saveRoundingMode('1')).rejects.toThrow(busy);
  await expect(store.recalculate()).rejects.toThrow(busy);
  await settings.retryEarnRule();
  expect(store).toMatchObject({ type: 23, money: 10, score: 1, failedEarnRule: null });
  expect([store.payRuleItem?.flag, store.selectedRuleItem.domainKind]).toEqual([0, 23]);
  await settings.saveRoundingMode('1');
  expect(stores.commonStore.businessParams.rofa_rounding_score).toBe('1');
  await expect(settings.saveRoundingMode('4')).rejects.toThrow(t('scoreExpireConfigInvalid'));
  await settings.saveEarnRule(21, 1, 1);
});

test('what was read before a change is dropped, whenever its answer comes', async () => {
  testControl.set('vx-score-rule-scoreRule-getRuleToMeta', { delayMs: 60, times: 1 });
  const read = store.load();
  await settings.saveEarnRule(21, 5, 2);
  await read;
  expect(store).toMatchObject({ money: 5, score: 2 });
  const [first, second] = await Promise.allSettled([
    settings.saveEarnRule(21, 1, 1),
    settings.saveRoundingMode('0'),
  ]);
  expect([first.status, second.status]).toEqual(['fulfilled', 'rejected']);
});

test('yearly clearing and expiry are never both on; a failed save leaves the other as it was', async () => {
  const expire = new ScoreExpireStore(store);
  await expire.loadSettings();
  expect([expire.months, expire.canSubmit]).toEqual([0, false]);
  await expire.saveSettings({ months: 12, flag: 1 });
  const clear = { flag: 1, month: 2, day: 31 };
  const conflict = await settings.saveClearSettings(clear).catch((error) => error);
  expect(conflict).toBeInstanceOf(ScoreCleanupConflict);
  const goOn = vi.fn();
  expect(presentCleanupConflict(conflict, goOn)).toBe(true);
  expect(alert.mock.calls[0][1]).toBe(t('scoreCleanupCloseExpiryPrompt'));
  expect(presentCleanupConflict(new Error('a'), goOn)).toBe(false);

  // The expiry is off by then; the clearing itself is refused.
  const { saveCleanupConfig } = ScoreCleanupSvc;
  await expect(
    ScoreCleanupSvc.runWithCleanupExclusion(
      'expiry',
      true,
      () => Promise.reject(new Error('没有网络')),
      () => undefined,
    ),
  ).rejects.toThrow('没有网络');
  expect((await ScoreCleanupSvc.loadCleanupConfig('expiry')).flag).toBe(1);

  await settings.saveClearSettings(clear, true);
  expect(store.autoScoreClearOpened).toBe(true);
  expect((await ScoreCleanupSvc.loadCleanupConfig('expiry')).flag).toBe(0);
  await settings.saveClearSettings({ flag: 0 });
  await saveCleanupConfig('expiry', { months: 61, flag: 1 });
  await expect(expire.loadSettings()).rejects.toThrow(t('scoreExpireConfigInvalid'));
  await expire.saveSettings({ months: 61, flag: 0 }, { onlyDisableAuto: true });
  expect(expire).toMatchObject({ loaded: false, repairableConfig: true, autoEnabled: false });
  await expire.saveSettings({ months: 12, flag: 0 });
});

test('a run by hand takes exactly what was confirmed', async () => {
  await setParameters({ sales_client_score_share: '0' });
  const expire = new ScoreExpireStore(store);
  await expire.loadSettings();
  const expected = expire.getManualSnapshot();
  expect(() => expire.setSelectedShopIds(['999'])).toThrow(t('scoreExpireInvalidShop'));
  const ids = expire.shopOptions.map(({ value }) => value);
  expire.setSelectedShopIds(['-1']);
  expect(expire.selectedShopIds).toEqual(ids);
  const changed = t('scoreCleanupConfirmChanged');
  if (ids.length > 1) await expect(expire.submitManual({ expected })).rejects.toThrow(changed);
  await expire.submitManual();
  const [call] = testControl.calls('vx-score-expire-manual');
  const form = JSON.parse(call.jsonParam);
  expect(form).toEqual(ids.length > 1 ? { shopIds: ids.join() } : { shopId: Number(ids[0]) });

  expect([expire.canSubmit, expire.manualNote]).toEqual([true, 'scoreExpireNowTip']);
  runInAction(() => {
    stores.commonStore.isChainShop = true;
  });
  expect([expire.canSubmit, expire.manualNote]).toEqual([false, 'scoreExpireChainUnsupported']);
  runInAction(() => {
    stores.commonStore.isChainShop = false;
  });
});

test('steps and ratio keep their own drafts, and saving one leaves the other as it is stored', async () => {
  await store.fetchDeductionRule();
  const edit = new ScoreSDeductionEditStore(store);
  expect([edit.mode, edit.changed, edit.dataSource.length]).toEqual(['0', false, 3]);
  edit.change(CellType.ScoreDeductionLimit, { limit: RuleLimitType.RATE, rate: '10' });
  edit.switchMode();
  expect(edit.dataSource).toMatchObject([{ money: 0, score: 0, idx: 0 }]);
  await expect(edit.commit()).rejects.toThrow(t('scoreStepRequired'));
  edit.change('0', { money: 5, score: 500 });
  edit.switchMode();
  expect(edit.generateSaleBillScoreConfig().scoreDeductionLimit).toMatchObject({ rate: 10 });
  await edit.commit();
  expect(edit.changed).toBe(false);
  const { businessParams } = stores.commonStore;
  expect(JSON.parse(businessParams.sale_bill_score_mode ?? '')).toEqual({
    mode: '0',
    scoreGrades: [],
  });

  edit.switchMode();
  await edit.commit();
  const read = (code: string) => JSON.parse(stores.commonStore.businessParams[code] ?? '');
  expect(read('sale_bill_score_mode')).toEqual({
    mode: '1',
    scoreGrades: [{ money: 5, score: 500 }],
  });
  expect(read('sale_bill_score_config').scoreDeductionLimit).toMatchObject({ limit: 1, rate: 10 });
  for (let count = 0; count < 12; count += 1) edit.addStepRule();
  expect(edit.dataSource).toHaveLength(9);
  await store.fetchDeductionRule();
  expect(edit.editable).toBe(false);
});

test('an answer without the rule by which points pay leaves the one that is known', async () => {
  await store.saveDeductionRule(200, 3);
  vi.spyOn(scoreRuleApi, 'getScoreRules').mockResolvedValueOnce({ code: 0, data: {} });
  await store.fetchDeductionRule();
  expect(store.deductionRule).toEqual({ money: 3, score: 200 });
  expect(stores.commonStore.scoreDeductionRule).toEqual({ money: 3, score: 200 });
});

test('whether paid points earn new ones falls back when it can’t be saved', async () => {
  await store.fetchDeductionRule();
  const goods = () => store.scoreDeductionCalculateSetting?.scoreCount;
  testControl.set('vx-dres-speicalSpu-save', { refuse: '没有网络', times: 1 });
  await expect(settings.saveDeductionEarn(true)).rejects.toThrow('没有网络');
  expect(goods()).toBe(1);
  await settings.saveDeductionEarn(true);
  expect(ask('vx-dres-speicalSpu-getByCode', { code: '66666' }).scoreCount).toBe(0);
});

test('drafts that mean the same count as the same', () => {
  const draft = {
    type: 21,
    moneyByPay: '10',
    scoreByPay: '',
    moneyByRecharge: '1',
    scoreByRecharge: '1',
    scoreClearDays: [1, 2],
  };
  expect(signature({ ...draft, moneyByPay: '10.0' })).toBe(signature(draft));
  expect(signature({ ...draft, scoreByPay: '0' })).not.toBe(signature(draft));
});

test('a summary says what was saved and what wasn’t', () => {
  const saved = { setting: 'scoreEarning', result: { status: 'fulfilled', value: 1 } } as const;
  const reason = { message: '总部', extErrorInfo: { msgId: 'chain_ctrl_operation_forbidden' } };
  const failed = { setting: 'scoreExpiry', result: { status: 'rejected', reason } } as const;
  const [own, chain] = [{ chainControlledRule: false }, { chainControlledRule: true }];
  const setting = t('scoreExpiry');
  expect(
    formatScoreSaveFailure([
      { ...saved, ...own },
      { ...failed, ...own },
    ]),
  ).toBe(
    [
      t('scoreRulesSettingSaved', { setting: t('scoreEarning') }),
      t('scoreRulesSettingFailed', { setting, reason: '总部' }),
    ].join('\n\n'),
  );
  expect(formatScoreSaveFailure([{ ...failed, ...chain }])).toBe(
    t('scoreRulesChainControlled', { setting }),
  );
});
