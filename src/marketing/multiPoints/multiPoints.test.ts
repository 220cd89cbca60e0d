/*
 * Checks the entry rules, the activity store and the automatic multiples against a test shop. The
 * shop is opened once and keeps what the tests save, so later tests build on earlier ones: the
 * first test of automatic rules expects none to be set, and those after it find the rules it
 * saved. Failed connections are played by letting a save go through and then throwing. Alerts are
 * spied on, both to read their texts and to press their buttons.
 */
import '../../core/saving/watchChanges';
import dayjs from 'dayjs';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { openTestShop, openTestShopAs } from '../../bill/testShop';
import { withOpacity } from '../../components/list/StatusTag';
import { AppAlert } from '../../components/popup/AppAlert';
import { saveParameter } from '../../core/parameters/saveParameter';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { AutoIssueBirthPointsStore } from './AutoIssueBirthPointsStore';
import { multipleFault } from './AutoRuleEditStore';
import { entryFault, periodFault } from './activityRules';
import { EditAutoIssueBirPointRuleStore } from './EditAutoIssueBirPointRuleStore';
import { EditLoyaltyDayPointsStore } from './EditLoyaltyDayPointsStore';
import { getMultiPointsStatusProps } from './getMultiPointsStatusProps';
import { MultiIntegralStore } from './MultiIntegralStore';
import { ActivityState, multiPointsApi } from './multiPointsApi';

const alert = vi.spyOn(AppAlert, 'alert');

beforeAll(() => openTestShop());
// The return value keeps the spy from calling the real alert. With void the hook returns nothing,
// because vitest would take a returned function for a cleanup.
beforeEach(() => void alert.mockReset().mockReturnValue());

/**
 * Counted from today, so the activities are coming, running or over whenever the tests run.
 */
const day = (days: number) => dayjs().add(days, 'day').format('YYYY-MM-DD');
/**
 * Whole days: period(0, 2) has already begun and ends with the last second of the day after
 * tomorrow.
 */
const period = (from: number, to: number) => ({
  startDate: `${day(from)} 00:00:00`,
  endDate: `${day(to)} 23:59:59`,
});

/**
 * Reloading is needed after setListType, which only empties the list.
 */
async function names(store: MultiIntegralStore, state: number) {
  store.setListType(state);
  await store.reload();
  return store.dataSource.map(({ actName }) => actName);
}

// The name is measured without the spaces around it: 49 characters pass with or without them, 50
// don't. A multiple of 1 is allowed here, while a leading zero is not.
test.each([
  ['actName', '活'.repeat(49), undefined],
  ['actName', ` ${'活'.repeat(49)} `, undefined],
  ['actName', '活'.repeat(50), 'nameLengthLimit'],
  ['actName', '  ', 'inputScoreMultipleName'],
  ['actName', '周末🎉', 'mNameCantHasEmoji'],
  ['ruleValue', '1', undefined],
  ['ruleValue', '0', 'inputThanZero'],
  ['ruleValue', '05', 'inputThanZero'],
  ['ruleValue', '1.5', 'inputThanZero'],
] as const)('as %s "%s" gives %s', (key, text, fault) => {
  expect(entryFault(key, text)).toBe(fault);
});

// Automatic multiples begin at 2, unlike those of an activity.
test.each([
  ['2', true],
  ['10', true],
  ['1', false],
  ['1.5', false],
  ['2.0', false],
  ['abc', false],
  ['', false],
])('an automatic multiple of "%s" is good: %s', (text, isGood) => {
  expect(multipleFault(text)).toBe(isGood ? undefined : '请输入不小于2的整数');
});

test('a tag stands on a light ground of its own colour', () => {
  expect(withOpacity('#FF0000', 0.2)).toBe('rgba(255, 0, 0, 0.2)');
});

test('an activity may end today, but neither earlier nor before it starts', () => {
  // A fixed time is passed in, so the result doesn't depend on the clock. The 10th at 23:59:59 is
  // still ahead of 18:00, the 9th is past. In the last case both days are ahead, so only their
  // order is wrong.
  const now = '2026-05-10 18:00:00';
  expect(periodFault('2026-05-01 00:00:00', '2026-05-10 23:59:59', now)).toBeUndefined();
  expect(periodFault('2026-05-01 00:00:00', '2026-05-09 23:59:59', now)).toMatch(/ESTime/);
  expect(periodFault('2026-05-12 00:00:00', '2026-05-11 23:59:59', now)).toMatch(/SETime/);
});

test('a new activity stands where the list looks for it, and is ended', async () => {
  const store = new MultiIntegralStore();
  store.resetIntegralDetails();
  // Multiple and end are missing, so these two get marked, in the order of the required fields.
  store.updateMultiPointsDetails({ actName: '周末双倍', startDate: period(0, 2).startDate });
  expect(store.findFault()).toBe('checkMustWrite');
  expect(store.wrongFields).toEqual(['ruleValue', 'endDate']);
  // Each removal puts a new array in place, so the loop goes on over the old one undisturbed.
  for (const key of store.wrongFields) store.removeWrong(key);
  store.updateMultiPointsDetails({ ruleValue: '2', ...period(0, 2) });
  expect([store.findFault(), store.hasChanges]).toEqual([undefined, true]);
  await store.save();
  // The start is today at 00:00:00, which is not later than now.
  expect([store.listType, store.hasChanges]).toEqual([ActivityState.inProgress, false]);
  expect(await names(store, ActivityState.inProgress)).toEqual(['周末双倍']);
  const [{ id }] = store.dataSource;

  // Itself it doesn't overlap; the next one does, and hears of it before it is saved.
  const stop = store.watchPeriod();
  // The dates are the same as before, so the watcher doesn't run, and the overlap is looked up by
  // hand.
  store.resetIntegralDetails({ id, actName: '周末双倍', ruleValue: '2', ...period(0, 2) });
  await store.findOverlaps();
  expect(store.conflictList).toEqual([]);
  store.resetIntegralDetails({ actName: '再来', ruleValue: '3' });
  // Day 2 belongs to both periods. The watcher notices by itself, so the test waits for the alert.
  store.updateMultiPointsDetails(period(2, 4));
  await vi.waitFor(() =>
    expect(alert).toHaveBeenCalledWith(t('hint'), t('changeScoreMultipleTime')),
  );
  stop();
  // The store sends the form in spite of the conflict; the refusal comes from the request, and the
  // form keeps its changes.
  await expect(store.save()).rejects.toThrow('重叠');
  expect(store.hasChanges).toBe(true);
  // Day 3 is free, and as it lies ahead the list moves to the activities not yet started.
  store.updateMultiPointsDetails(period(3, 4));
  await store.save();
  expect(store.listType).toBe(ActivityState.notStarted);

  await store.stop(id);
  expect(await names(store, ActivityState.inProgress)).toEqual([]);
  expect(await names(store, ActivityState.ended)).toContain('周末双倍');
  // One that was stopped by hand can't be saved again, even with a period that is still running.
  store.resetIntegralDetails({ id, actName: '重开', ruleValue: '2', ...period(0, 1) });
  await expect(store.save()).rejects.toThrow('已结束');
});

test('an activity that is over runs again with other days', async () => {
  const store = new MultiIntegralStore();
  await names(store, ActivityState.ended);
  // Over by its dates alone, not stopped by hand; that is why it may get new days.
  const over = store.dataSource.find(({ isStopped }) => !isStopped);
  const { actName } = over ?? {};
  store.resetIntegralDetails({ ...over, ruleValue: '2' });
  store.updateMultiPointsDetails(period(20, 21));
  await store.save();
  expect(await names(store, ActivityState.notStarted)).toContain(actName);
});

test('an answer that was lost makes no second activity', async () => {
  const store = new MultiIntegralStore();
  store.resetIntegralDetails({ actName: '只有一个', ruleValue: '2', ...period(50, 51) });
  // Taken before the spy is set, so the mock below can still call the real save.
  const { save } = multiPointsApi;
  const lost = vi.spyOn(multiPointsApi, 'save').mockImplementationOnce(async (form) => {
    // The activity is stored before the error is thrown, so the shop has it while the form takes
    // the save for failed.
    await save(form);
    throw new Error('网络异常');
  });
  await expect(store.save()).rejects.toThrow('网络异常');
  lost.mockRestore();
  store.updateMultiPointsDetails({ actName: '还是一个' });
  await store.save();
  // Both names contain this text, so a second activity would show up in the list.
  store.setSearchToken('一个');
  expect(await names(store, ActivityState.notStarted)).toEqual(['还是一个']);
});

test('what is changed again after a lost answer is saved, nobody else’s change is replaced', async () => {
  const store = new MultiIntegralStore();
  const activity = { actName: '五倍', ruleValue: '5', ...period(60, 61) };
  store.resetIntegralDetails(activity);
  await store.save();
  store.setSearchToken('五倍');
  await names(store, ActivityState.notStarted);
  // This ver is used for both edits below, and by the second one it is out of date.
  const [{ id, ver }] = store.dataSource;
  const { save } = multiPointsApi;
  vi.spyOn(multiPointsApi, 'save').mockImplementationOnce(async (form) => {
    await save(form);
    throw new Error('网络异常');
  });
  store.resetIntegralDetails({ ...activity, id, ver });
  store.updateMultiPointsDetails({ ruleValue: '4' });
  await expect(store.save()).rejects.toThrow('网络异常');
  // The shop already holds 4 from the save whose answer was lost. The next save must bring 3
  // through and not take the form's own 4 for somebody else's change.
  store.updateMultiPointsDetails({ ruleValue: '3' });
  await store.save();
  await names(store, ActivityState.notStarted);
  expect(store.dataSource[0].ruleValue).toBe(3);
  // Opened as it was before the edit, with 5 and the old ver, like a page that somebody left open.
  store.resetIntegralDetails({ ...activity, id, ver });
  store.updateMultiPointsDetails({ actName: '改了名' });
  alert.mockReturnValue();
  // Only the name was changed here, so the save keeps the 3 on the server and an alert names the
  // multiple.
  await store.save();
  expect(alert).toHaveBeenCalledWith('提示', expect.stringContaining('积分倍数'));
  store.setSearchToken('改了名');
  await names(store, ActivityState.notStarted);
  expect(store.dataSource[0].ruleValue).toBe(3);
});

test('automatic multiples: set up, in force, switched off', async () => {
  const cards = new AutoIssueBirthPointsStore();
  const tags = async () => {
    await cards.reload();
    return cards.dataSource.map(({ rule }) => getMultiPointsStatusProps(rule?.flag).text);
  };
  // One card for each kind, and neither has a rule yet.
  expect(await tags()).toEqual(['未设置', '未设置']);

  const birthday = new EditAutoIssueBirPointRuleStore();
  // Nothing can be edited before the rule is loaded.
  expect(birthday.editable).toBe(false);
  await birthday.load();
  expect([birthday.editable, birthday.canDisable]).toEqual([true, false]);
  expect(birthday.findFault()).toBe('请输入不小于2的整数');
  // The refused 1.5 gives the old 3 back to the field, yet the rule counts as faulty until a
  // multiple is set again.
  birthday.setScoreTimes('3');
  // After a refused entry the old one isn't saved unseen.
  expect(birthday.checkScoreTimes('1.5')).toMatchObject({ echoValue: '3' });
  expect(birthday.findFault()).toBe('请输入不小于2的整数');
  birthday.setScoreTimes('3');
  expect(birthday.findFault()).toBeUndefined();
  birthday.setEffectDayType('2');
  expect(birthday.hasChanges).toBe(true);
  await birthday.save();
  expect([birthday.hasChanges, birthday.canDisable]).toEqual([false, true]);

  const loyalty = new EditLoyaltyDayPointsStore();
  await loyalty.load();
  loyalty.setScoreTimes('2');
  expect(loyalty.findFault()).toBe('请选择会员日');
  loyalty.toggleDay(18);
  loyalty.toggleDay(8);
  // The days of the month aren't shown as weekdays, but they return when the type is set back, as
  // the saved rule shows at the end.
  loyalty.setType('weekly');
  expect(loyalty.days).toEqual([]);
  loyalty.setType('monthly');
  await loyalty.save();
  expect(await tags()).toEqual(['生效中', '生效中']);
  // Only the loyalty day is switched off; the birthday rule stays in force.
  await loyalty.disable();
  expect(await tags()).toEqual(['生效中', '已停用']);

  const again = new EditLoyaltyDayPointsStore();
  await again.load();
  // A rule that was switched off keeps its multiple and days, which come back in ascending order,
  // but can't be disabled again.
  expect([again.scoreTimes, again.days, again.canDisable]).toEqual(['2', [8, 18], false]);
});

test('an automatic multiple changed again after a lost answer keeps the last change', async () => {
  const { saveAutoRule } = multiPointsApi;
  vi.spyOn(multiPointsApi, 'saveAutoRule').mockImplementationOnce(async (form) => {
    await saveAutoRule(form);
    throw new Error('网络异常');
  });
  const loyalty = new EditLoyaltyDayPointsStore();
  await loyalty.load();
  // The 8 reaches the shop although its answer is lost; the 2 set afterwards has to win.
  loyalty.setScoreTimes('8');
  await expect(loyalty.save()).rejects.toThrow('网络异常');
  loyalty.setScoreTimes('2');
  await loyalty.save();
  await loyalty.load();
  expect(loyalty.scoreTimes).toBe('2');
});

test('a rule that somebody stops while another one edits it stays stopped, with both people’s changes', async () => {
  const open = async () => {
    const loyalty = new EditLoyaltyDayPointsStore();
    await loyalty.load();
    return loyalty;
  };
  // The rule is off from the test before; saving it puts it in force again, so there is something
  // to stop.
  await (await open()).save();
  // All three are opened before anything changes, so second and third hold an outdated rule later
  // on.
  const [first, second, third] = [await open(), await open(), await open()];
  first.setScoreTimes('5');
  await first.save();
  await first.disable();
  second.toggleDay(28);
  // Keeps the first one's 5, adds day 28 and doesn't put the stopped rule in force again.
  await second.save();
  expect(alert.mock.lastCall?.[1]).toMatch(/也已保留：.*积分倍数/);
  expect([second.scoreMulStatus, second.hasChanges]).toEqual([false, false]);
  const now = await open();
  expect([now.scoreTimes, now.days.includes(28), now.canDisable]).toEqual(['5', true, false]);

  // Here both changed the same field, 5 against 4, so the user is asked. The second button keeps
  // his own value, and 4 is saved.
  alert.mockImplementationOnce((_title, message, buttons = []) => {
    expect(message).toMatch('积分倍数：5（您填写的是 4）');
    buttons[1].onPress?.();
  });
  third.setScoreTimes('4');
  await third.save();
  expect((await open()).scoreTimes).toBe('4');
  // Who stops it here, and means it again, isn't taken for somebody else.
  const last = await open();
  await last.save();
  await last.disable();
  // The same store stopped the rule itself, so saving it once more puts it in force again.
  await last.save();
  expect((await open()).canDisable).toBe(true);
});

test('who may not change the rules reads them, and the server refuses him too', async () => {
  // The user stays changed from here on, so tests that need the full rights belong above this one.
  await openTestShopAs('13800000003');
  const store = new EditAutoIssueBirPointRuleStore();
  await store.load();
  expect([store.isLoaded, store.editable]).toEqual([true, false]);
  // The store takes the value although it isn't editable; it is the save that is refused.
  store.setScoreTimes('9');
  await expect(store.save()).rejects.toThrow();
  await expect(saveParameter('multi_score_act_mode', '1')).rejects.toThrow();
  // A refused parameter must not remain changed in the local copy either.
  expect(stores.commonStore.systemParam.multi_score_act_mode).toBe('0');
});
