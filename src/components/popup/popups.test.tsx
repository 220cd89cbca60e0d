// @vitest-environment jsdom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { observable, runInAction } from 'mobx';
import { useState } from 'react';
import { Text } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { setupLogger } from '../../core/usage/AppLogger';
import { OperationSounds } from '../../devices/OperationSounds';
import { SmartScannerSvc } from '../../devices/SmartScannerSvc';
import { navigationRef } from '../../navigation/navigationRef';
import { backPress } from '../../platform/backPress';
import { OverlayHost } from '../../platform/overlay';
import { ReminderFrame } from '../reminder/ReminderFrame';
import { ActionSheet } from './ActionSheet';
import { Alert } from './Alert';
import { AppAlert } from './AppAlert';
import { asyncConfirmAlert } from './asyncConfirmAlert';
import { DropdownMenu } from './DropdownMenu';
import { PopupHost } from './PopupHost';
import { PromptInputDialog } from './PromptInputDialog';
import { Toast } from './Toast';
import { userAlert } from './userAlert';
import { withLoading } from './withLoading';

/**
 * Moves the fake clock inside `act`, and lets promises settle between the timers, so what either
 * of them changes is drawn before the next assertion. It needs the fake timers that `beforeEach`
 * installs.
 */
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
const shows = (text: string) => screen.queryByText(text) !== null;
/**
 * Takes the last match in the document, so that with two equal captions on the screen one is
 * chosen. `getAllByText` throws when nothing matches, so a second press in a row also needs the
 * button to be still drawn.
 */
const press = (text: string) => fireEvent.click(screen.getAllByText(text).at(-1) as HTMLElement);
const pressBack = () => fireEvent.keyDown(window, { key: 'Escape' });

function Dialog({ text }: { text: string }) {
  return <Text>{text}</Text>;
}

/**
 * Throws while it is rendered, not in a handler, so React itself has to deal with it.
 */
function Broken(): never {
  throw new TypeError('x is not y');
}

/**
 * With these given, the provider draws its children at once. Without them it waits for a
 * measurement that jsdom doesn't deliver, and nothing would be on the screen.
 */
const metrics = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};
/**
 * Kept outside the tests, so that it goes on growing from one to the next.
 */
let startMs = 0;

beforeEach(() => {
  vi.useFakeTimers();
  // Each test begins later than the last, as alerts remember when they were shown.
  startMs += 60_000;
  // The fake clock starts from the real time in each test, so the offset must grow: 60 s before
  // the first test, 120 s before the second. A fixed one would let two tests begin at nearly the
  // same moment.
  vi.advanceTimersByTime(startMs);
  // A new object for each test, so that an `unreached` filled in by one isn't found by the next.
  // `userAlert` puts the `userId` into its storage key.
  stores.commonStore = { userId: 7, unreached: {} } as unknown as typeof stores.commonStore;
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <OverlayHost />
    </SafeAreaProvider>,
  );
});

afterEach(async () => {
  cleanup();
  // PopupHost is shared by the whole file and isn't part of the rendered tree, so unmounting alone
  // doesn't empty it. The fake clock stays until the hiding is done, as timers set under it don't
  // fire once it is gone.
  await PopupHost.hide();
  await PopupHost.hide();
  vi.useRealTimers();
});

test('a pop-up that can’t be drawn takes nothing else along', async () => {
  setupLogger();
  // React also reports an error in rendering to the console, which would fill the output of a test
  // that provokes one.
  vi.spyOn(console, 'error').mockReturnValue(undefined);
  const onAbandoned = vi.fn();
  await act(() => PopupHost.show(<Dialog text="等待付款" />));
  await act(() => PopupHost.show(<Broken />, { onAbandoned }));
  await pass(500);
  expect(onAbandoned).toHaveBeenCalledOnce();
  // The count goes back to 1, so the broken pop-up has left the host's list as well and isn't just
  // blank.
  expect([shows('等待付款'), PopupHost.count().open]).toEqual([true, 1]);
  expect(screen.getByText(/x is not y/)).toBeTruthy();
});

test('whoever can’t see a pop-up hears how it begins', async () => {
  await act(() => PopupHost.show(<Dialog text="等待付款" />));
  await pass(500);
  // Asks for the accessible name, which a screen reader speaks, and not merely for a text within
  // the dialogue.
  expect(screen.getByRole('dialog', { name: '等待付款' })).toBeTruthy();
});

describe('an alert', () => {
  test('fills in what its caller leaves out', async () => {
    await act(() => AppAlert.alert('库存不足'));
    // A title that says nothing isn't shown.
    expect(screen.queryByTestId('title')).toBeNull();
    // A lone argument is the message and not the title. The button pressed next isn't given
    // either, so it must come with the default caption.
    expect(screen.getByTestId('message').textContent).toBe('库存不足');
    press(t('confirm'));
    await pass(1);
    expect(shows('库存不足')).toBe(false);
  });

  test('pressed twice runs its handler once and leaves the pop-up beneath', async () => {
    const handler = vi.fn();
    await act(() => PopupHost.show(<Dialog text="等待付款" />, { maskClosable: false }));
    await act(() =>
      AppAlert.alert('提示', '付款超时', [{ text: '返回' }, { text: '继续', onPress: handler }]),
    );
    // No time passes between the two presses, so the second arrives while the alert is still on
    // its way out.
    press('继续');
    press('继续');
    await pass(500);
    expect(handler).toHaveBeenCalledTimes(1);
    expect(shows('付款超时')).toBe(false);
    // If the second press closed something too, it would be this pop-up, which is next in line.
    expect(shows('等待付款')).toBe(true);
  });

  test('can open the next one from its handler', async () => {
    // The button has no caption, so it gets the default one. Its handler opens the second alert
    // while the first is closing, and that closing must not take the new one away.
    await act(() =>
      AppAlert.alert('提示', '第一步', [{ onPress: () => AppAlert.alert('提示', '第二步') }]),
    );
    press(t('confirm'));
    await pass(1);
    expect(shows('第一步')).toBe(false);
    expect(shows('第二步')).toBe(true);
  });

  // The last column is the button that Escape stands for. With 取消 and 作废 it is 取消, and the handler
  // gets that once; where it is undefined no handler runs and the question stays open.
  test.each([
    ['is the only button', ['知道了'], '知道了'],
    ['is "Cancel"', ['取消', '作废'], '取消'],
    ['answers no question that has no such button', ['返回', '继续等等'], undefined],
  ])('Escape %s, and never reaches the screen beneath', async (_what, texts, pressed) => {
    // Returns true, as a screen does that has dealt with the press. It subscribes before the alert
    // opens, so the alert has to come first although it is the newer one.
    const screenBack = vi.fn(() => true);
    const unsubscribe = backPress.subscribe(screenBack);
    const onPress = vi.fn();
    const buttons = texts.map((text) => ({ text, onPress: () => onPress(text) }));
    await act(() => AppAlert.alert('提示', '单据未保存', buttons));
    pressBack();
    await pass(500);
    expect(onPress.mock.calls).toEqual(pressed ? [[pressed]] : []);
    expect(shows('单据未保存')).toBe(!pressed);
    expect(screenBack).not.toHaveBeenCalled();
    unsubscribe();
  });

  test('hands over the default text when nothing is typed', async () => {
    const onPress = vi.fn();
    // No change event is fired, so the text handed over must come from the default and not from
    // what the field last reported.
    await act(() =>
      Alert.alertInput({ defaultInputValue: '红色', buttons: [{ text: '好', onPress }] }),
    );
    press('好');
    await pass(1);
    expect(onPress).toHaveBeenCalledWith('红色');
  });

  // The same text is held back after 100 ms and shown after 500 ms, so the span for repeats ends
  // between the two. The last three rows wait 900 ms, past that span, so they are held back for
  // what they say and not for being repeated.
  test.each([
    ['the same message at once', 100, '失败', {}, false],
    ['the same message later', 500, '失败', {}, true],
    ['another message', 100, '超时', {}, true],
    ['the same message in another scope', 100, '失败', { dedupeScope: 'paying' }, true],
    ['a cancelled request', 900, 'cancel request', {}, false],
    ['nothing to say', 900, '', {}, false],
    ['a title without a message', 900, t('alertNoticeTitle'), {}, false],
  ])('after another one, %s', async (_reason, waitMs, text, options, isShown) => {
    const onSuppressed = vi.fn();
    await act(() => AppAlert.alert('失败'));
    press(t('confirm'));
    await pass(waitMs);
    // A clock that is set back must not silence the alerts that follow.
    vi.setSystemTime(0);
    // Either the alert is drawn or `onSuppressed` is called once, so a caller that waits for an
    // answer hears of it in both cases.
    await act(() => AppAlert.alert(text, undefined, undefined, { ...options, onSuppressed }));
    expect(screen.queryByTestId('message') !== null).toBe(isShown);
    expect(onSuppressed).toHaveBeenCalledTimes(isShown ? 0 : 1);
  });
});

test('what the page says in its own place isn’t said by a dialogue as well', async () => {
  await act(() => AppAlert.alert('没有网络'));
  expect(screen.queryByTestId('message')).not.toBeNull();
  // Works on a dialogue that is already open, and takes it away.
  await act(() => AppAlert.noteSaid('没有网络'));
  await pass(1000);
  expect(screen.queryByTestId('message')).toBeNull();
  // After that second the same text gets its dialogue again, so the note doesn't silence it for
  // good.
  await act(() => AppAlert.alert('没有网络'));
  expect(screen.queryByTestId('message')).not.toBeNull();
});

test('a message that still stands there isn’t said once more, and is when it was read', async () => {
  const say = () => act(() => AppAlert.alert('没有找到该条码的货品'));
  await say();
  // Far more than the 500 ms after which a repeated message is shown again, so what holds the
  // second one back is that the first is still open.
  await pass(3000);
  await say();
  expect(screen.queryAllByTestId('message')).toHaveLength(1);
  press(t('confirm'));
  await pass(1000);
  await say();
  // The first alert was closed by the press, so the single one found here is new.
  expect(screen.queryAllByTestId('message')).toHaveLength(1);
});

describe('a question to the user', () => {
  test('is answered by its buttons, and refused without a text when it cannot be asked', async () => {
    // Not awaited, because the promise stays open until a button is pressed, and the press comes
    // further down.
    const first = userAlert({ message: '确定删除吗？' });
    await pass(1);
    const repeated = userAlert({ message: '确定删除吗？' });
    // The repeat is held back while the first question stands, which `userAlert` turns into a
    // rejection. Its message is empty, and an alert without a text isn't shown, so a caller may
    // pass the error on without bothering the user.
    await expect(repeated).rejects.toHaveProperty('message', '');
    press(t('confirm'));
    await pass(1);
    await first;
  });

  test('is not asked again once the user has said so', async () => {
    // The question comes after a read from storage, and `findByText` looks for it again and again
    // by timers, which would stand still under the fake clock.
    vi.useRealTimers();
    const ask = () => userAlert({ message: '优惠券不会变化', key: 'coupons' });
    const first = ask();
    fireEvent.click(await screen.findByText(t('dontAskAgain')));
    press(t('confirm'));
    await first;
    // Finds `dontAsk-coupons-7` in storage and resolves with no press. If the question were asked
    // again, this line would wait until the test times out.
    await ask();
    expect(shows('优惠券不会变化')).toBe(false);
  });

  test('gives way to the help document', async () => {
    // Stands in for the navigator, which isn't rendered here, and records where the link leads.
    const navigate = vi.spyOn(navigationRef, 'navigate').mockImplementation(() => {});
    const question = userAlert({ message: '优惠券不会变化', docId: '88' });
    await pass(1);
    press(t('helpDoc'));
    // The link counts as a refusal: whoever asked must not go on as if the user had confirmed.
    await expect(question).rejects.toHaveProperty('message', '');
    // Checks just the end of the address, as the host depends on the settings.
    const url = expect.stringMatching(/\/helpCenter\/doc\/88$/);
    expect(navigate).toHaveBeenCalledWith('WebScreen', { url });
    expect(shows('优惠券不会变化')).toBe(false);
  });

  test('names no help document where the server has none', async () => {
    // Has to hold the link back although a `docId` is given; the question itself is still asked.
    stores.commonStore.unreached = { manual: '本机服务器没有这篇说明' };
    const question = userAlert({ message: '优惠券不会变化', docId: '88' });
    await pass(1);
    expect([shows('优惠券不会变化'), shows(t('helpDoc'))]).toEqual([true, false]);
    press(t('cancel'));
    await expect(question).rejects.toHaveProperty('message', '');
  });
});

describe('a pop-up', () => {
  test('shown right after another one is hidden stays on the screen', async () => {
    await act(() => PopupHost.show(<Dialog text="旧" />, { unique: true }));
    // The hiding isn't awaited, so the old pop-up is still closing when the new one is shown. When
    // that closing ends, it must take away the old one and not whatever is there by then.
    await act(() => {
      PopupHost.hide();
      PopupHost.show(<Dialog text="新" />, { unique: true });
    });
    await pass(500);
    expect(shows('旧')).toBe(false);
    expect(shows('新')).toBe(true);
  });

  test.each([true, false])('with maskClosable %s', async (maskClosable) => {
    const onModalDidHidden = vi.fn();
    await act(() => PopupHost.show(<Dialog text="详情" />, { maskClosable, onModalDidHidden }));
    fireEvent.click(screen.getByTestId('popup-mask'));
    await pass(500);
    expect(shows('详情')).toBe(!maskClosable);
    // A press on the mask that closes nothing must not report a closing either.
    expect(onModalDidHidden).toHaveBeenCalledTimes(maskClosable ? 1 : 0);
  });

  test.each([true, false])(
    'closes by the back button, with maskClosable %s',
    async (maskClosable) => {
      const screenBack = vi.fn(() => true);
      const unsubscribe = backPress.subscribe(screenBack);
      await act(() => PopupHost.show(<Dialog text="找零" />, { maskClosable }));
      // The second press falls into the closing of the pop-up. It must be caught too, or the
      // screen beneath would go back as well, hence the 0 calls below.
      pressBack();
      pressBack();
      await pass(500);
      expect([shows('找零'), screenBack.mock.calls.length]).toEqual([false, 0]);
      unsubscribe();
    },
  );

  test('a reminder closes by the back button', async () => {
    const reminder = <ReminderFrame msgType={101}>{() => <Text>近期生日</Text>}</ReminderFrame>;
    // The back button has to work although the mask doesn't close it.
    await act(() => PopupHost.show(reminder, { maskClosable: false }));
    pressBack();
    await pass(500);
    expect(shows('近期生日')).toBe(false);
  });
});

test('a question about unsaved work closes once that is saved', async () => {
  const isUnsaved = observable.box(true);
  // `askedWhile` reads an observable, so its change alone withdraws the question and no call is
  // needed to close it. The promise is kept and awaited at the end, when there is an answer.
  const answer = asyncConfirmAlert({ message: '不保存吗？', askedWhile: () => isUnsaved.get() });
  await pass(500);
  expect(shows('不保存吗？')).toBe(true);
  act(() => runInAction(() => isUnsaved.set(false)));
  await pass(500);
  // Withdrawn counts as false, the same as declined, so the caller doesn't go on with what it
  // asked about.
  expect([shows('不保存吗？'), await answer]).toEqual([false, false]);
});

test('a pop-up closes with its page, a question with the session, and a message can still be read', async () => {
  const listeners = new Set<() => void>();
  // Builds a root state with one route that holds the given pages, the last of them in front.
  // `business('list', 'bill')` gives index 1, with `bill` on top of `list`.
  const business = (...keys: string[]) => [
    { key: 'business', state: { index: keys.length - 1, routes: keys.map((key) => ({ key })) } },
  ];
  let routes: { key: string }[] = business('list', 'bill');
  // As much of a navigator as the pop-ups need here: a state to read, and word of its changes.
  navigationRef.current = {
    isReady: () => true,
    getRootState: () => ({ index: 0, routes }),
    addListener(_type: 'state', listener: () => void) {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  } as never;
  const texts = ['等待付款', '确定作废吗？', '账号已在其他设备登录'];
  // Changes the routes before it calls the listeners, as they read the new state through
  // `getRootState`. Answers which of the three texts are still shown, in the order of `texts`.
  const change = async (next: typeof routes) => {
    act(() => {
      routes = next;
      // A listener may take itself out while this runs: a Set goes on with the remaining ones and
      // skips none.
      for (const listener of listeners) listener();
    });
    await pass(500);
    return texts.map(shows);
  };
  const onSuppressed = vi.fn();
  const buttons = [{ text: '返回' }, { text: '继续' }];
  // All three open over `bill`: a plain pop-up, a question with two buttons, and a message with
  // the default button alone.
  await act(() => {
    PopupHost.show(<Dialog text={texts[0]} />, { maskClosable: false });
    AppAlert.alert('提示', texts[1], buttons, { onSuppressed });
    AppAlert.alert('提示', texts[2]);
  });
  // `bill` is still in the stack beneath `customer`, so its pop-up stays.
  expect(await change(business('list', 'bill', 'customer'))).toEqual([true, true, true]);
  // Now `bill` is gone and takes its pop-up along. The question isn't bound to the page, and
  // hasn't been given up yet.
  expect(await change(business('list'))).toEqual([false, true, true]);
  expect(onSuppressed).not.toHaveBeenCalled();
  // The route that held the pages is replaced by the login. The question can't be acted on any
  // more, so it closes and tells its caller; the message stays to be read.
  expect(await change([{ key: 'login' }])).toEqual([false, false, true]);
  expect(onSuppressed).toHaveBeenCalledTimes(1);
  // Nobody listens any longer, although the message is still open.
  expect(listeners.size).toBe(0);
  // Put back, as the reference is shared and later tests run without a navigator.
  navigationRef.current = null;
});

test('a question that is closed by something else, such as a logout, is answered with no', async () => {
  const answers: boolean[] = [];
  // The braces keep the promise from being returned. Otherwise `act` would wait for an answer that
  // comes after it.
  await act(async () => {
    asyncConfirmAlert({ message: '只收三折？', showCancelBtn: true }).then((is) =>
      answers.push(is),
    );
  });
  await act(() => PopupHost.hide());
  // The promise resolves with false when nobody pressed a button. If it stayed open, whoever
  // awaits it would hang.
  expect(answers).toEqual([false]);
});

describe('a toast', () => {
  test('replaces the spinner, leaves after its time and then calls back once', async () => {
    const onHidden = vi.fn();
    await act(() => Toast.loading('保存中'));
    // Progress is told by calling `loading` again: the new text takes the place of the old one.
    await act(() => Toast.loading('上传 2/3'));
    expect(shows('保存中')).toBe(false);
    expect(shows('上传 2/3')).toBe(true);
    // The duration is in seconds. The toast is still there after 1400 ms and gone by 1800 ms,
    // which leaves room for its way out.
    await act(() => Toast.success('已保存', 1.5, undefined, onHidden));
    expect(shows('上传 2/3')).toBe(false);
    await pass(1400);
    expect(shows('已保存')).toBe(true);
    expect(onHidden).not.toHaveBeenCalled();
    await pass(400);
    expect(shows('已保存')).toBe(false);
    expect(onHidden).toHaveBeenCalledTimes(1);
  });

  test('stays for as long as it takes to read', async () => {
    // Shown without a duration, so the length of the text decides: these 21 characters are still
    // there after 3 s and gone after 4 s.
    const text = '这件没有加入，付款不变。要加请返回单据再扫';
    await act(() => Toast.show(text));
    await pass(3000);
    expect(shows(text)).toBe(true);
    await pass(1000);
    expect(shows(text)).toBe(false);
  });

  test('stays to be read when the work that it tells of ends behind a spinner', async () => {
    // The work ends as soon as it has shown its toast. The end of the spinner must not clear away
    // the toast that replaced it.
    await act(() => withLoading(async () => Toast.success('默认账户已变更为现金')));
    await pass(1000);
    expect(shows('默认账户已变更为现金')).toBe(true);
    // Work that tells nothing leaves neither a spinner nor a word behind.
    await act(() => withLoading(async () => undefined));
    await pass(500);
    expect(screen.queryByRole('status')).toBeNull();
  });

  test('about a code that nobody takes doesn’t free the screen while something is saved', async () => {
    vi.spyOn(OperationSounds, 'playFailureSound').mockReturnValue(undefined as never);
    // Lets the test decide when the saving ends. The promise isn't returned to `act`, which would
    // otherwise wait for it.
    let end = () => {};
    await act(() => {
      withLoading(
        () =>
          new Promise<void>((resolve) => {
            end = resolve;
          }),
        '保存中',
      );
    });
    // Nothing here has asked for a code, so the scanner service says that it wasn't taken.
    await act(() => SmartScannerSvc.dispatch('6900000009017'));
    expect(shows(t('codeNotTaken'))).toBe(true);
    // A question that is asked in the course of it hides the spinner, and not the word.
    expect(screen.getByText(t('codeNotTaken')).closest('[role=status]')).not.toBe(
      screen.getByRole('progressbar').closest('[role=status]'),
    );
    // Longer than the word about the code needs. When it leaves, the spinner of the unfinished
    // work must remain.
    await pass(5000);
    expect(screen.queryByRole('progressbar')).not.toBeNull();
    await act(async () => end());
    await pass(500);
    expect(screen.queryByRole('status')).toBeNull();
  });

  test('calls back as well when the next one takes its place', async () => {
    const onHidden = vi.fn();
    await act(() => Toast.success('已保存', 2, undefined, onHidden));
    await act(() => Toast.show('已同步'));
    // Lasts beyond the 2 s of the first toast, to show that its own timer doesn't call back a
    // second time after it was replaced.
    await pass(5000);
    expect(onHidden).toHaveBeenCalledTimes(1);
  });

  test('is dismissed, or not there, before the callback runs', async () => {
    const callback = vi.fn();
    // With nothing on the screen the callback runs all the same, so what a caller has planned next
    // isn't lost.
    Toast.dismiss(callback);
    await pass(1);
    expect(callback).toHaveBeenCalledTimes(1);
    await act(() => Toast.loading('同步中'));
    // The callback looks at the screen when it runs. The false it passes on means that the text
    // had already gone by then.
    Toast.dismiss(() => callback(shows('同步中')));
    await pass(500);
    expect(callback).toHaveBeenLastCalledWith(false);
  });

  test.each([
    ['text', () => Toast.show('没有权限')],
    ['spinner', () => Toast.loading('没有权限')],
  ])('is removed by its own handle and by no older one: %s', async (_kind, show) => {
    // The handle of a toast that has been replaced. To destroy it must do nothing to the one that
    // came after, or a late end of old work would clear a newer text.
    const older = Toast.innerShow(undefined, 1, undefined, 'loading');
    await act(show);
    older.destroy();
    await pass(500);
    expect(shows('没有权限')).toBe(true);
    // A spinner has no end of its own here, so it is removed before the next test.
    Toast.dismiss();
    await pass(500);
  });
});

describe('a prompt', () => {
  test('stays open while its answer is refused', async () => {
    // Resolves with whether the text is accepted. With `noDismissWhenCheckFail`, false leaves the
    // prompt open and true closes it.
    const onConfirm = vi.fn(async (text: string) => text === '1234');
    await act(() =>
      PromptInputDialog.show({ title: '安全码', noDismissWhenCheckFail: true, onConfirm }),
    );
    const field = screen.getByRole('textbox');
    fireEvent.change(field, { target: { value: '1' } });
    press(t('confirm'));
    // Comes while the first check is still pending, and must not start another one.
    press(t('confirm'));
    await pass(500);
    expect(onConfirm).toHaveBeenCalledTimes(1);
    expect(shows('安全码')).toBe(true);
    fireEvent.change(field, { target: { value: '1234' } });
    press(t('confirm'));
    await pass(500);
    expect(shows('安全码')).toBe(false);
  });

  test('closes itself, not the alert that its answer opens', async () => {
    // The alert opens on top before the prompt closes. The prompt therefore has to close itself,
    // and not whatever is uppermost.
    const onConfirm = () => AppAlert.alert('号码已存在');
    await act(() => PromptInputDialog.show({ title: '手机号', onConfirm }));
    press(t('confirm'));
    await pass(500);
    expect(shows('手机号')).toBe(false);
    expect(shows('号码已存在')).toBe(true);
  });

  test('whose answer fails can be tried again and cancelled', async () => {
    // Fails each time, so that the second attempt goes the same way as the first.
    const onConfirm = vi.fn().mockRejectedValue(new Error('offline'));
    const onCancel = vi.fn();
    const config = { title: '手机号', noDismissWhenCheckFail: true, onConfirm, onCancel };
    await act(() => PromptInputDialog.show(config));
    press(t('confirm'));
    await pass(500);
    expect(screen.getByTestId('message').textContent).toBe('offline');
    // Closes the alert that tells of the failure. The prompt is beneath it, so it can be confirmed
    // again afterwards.
    fireEvent.click(screen.getByTestId('alert__button_0'));
    await pass(500);
    press(t('confirm'));
    await pass(500);
    // The second call shows that a failed attempt doesn't leave the prompt locked, as the guard
    // against double presses might.
    expect(onConfirm).toHaveBeenCalledTimes(2);
    fireEvent.click(screen.getByTestId('alert__button_0'));
    await pass(500);
    // Going back from a prompt counts as cancelling, and is told once.
    pressBack();
    await pass(500);
    expect(shows('手机号')).toBe(false);
    expect(onCancel).toHaveBeenCalledTimes(1);
  });

  test('says below the field why a text is wrong, and waits for another', async () => {
    const onConfirm = vi.fn();
    // Gives the reason for refusing a text, or undefined to accept it: 100 is above 99 and
    // refused, 99 passes.
    const findFault = (text: string) => (Number(text) > 99 ? '最多99张' : undefined);
    const config = { title: '张数', defaultText: '100', findFault, onConfirm };
    await act(() => PromptInputDialog.show(config));
    press(t('confirm'));
    await pass(500);
    expect(shows('最多99张')).toBe(true);
    fireEvent.change(screen.getByRole('textbox'), { target: { value: '99' } });
    press(t('confirm'));
    await pass(500);
    // A single call with 99: the refused 100 didn't get as far as `onConfirm`.
    expect(onConfirm.mock.calls).toEqual([['99']]);
    expect(shows('张数')).toBe(false);
  });

  test('refuses a negative number', async () => {
    const onConfirm = vi.fn();
    const config = { title: '张数', defaultText: '-5', allowNegative: false, onConfirm };
    await act(() => PromptInputDialog.show(config));
    // The number stands there from the start, so the check has to cover a text that nobody typed.
    press(t('confirm'));
    await pass(500);
    expect([shows(t('notAllowNegative')), shows('张数')]).toEqual([true, true]);
    expect(onConfirm).not.toHaveBeenCalled();
  });
});

test.each([
  ['the last option', '指定货品', 1],
  ['cancelling', t('cancel'), undefined],
])('a sheet answers %s', async (_reason, text, expected) => {
  const callback = vi.fn();
  const onCancel = vi.fn();
  // Index 1 is the last option, and pressing that still answers 1 through `callback`. Cancelling
  // is a button of its own, outside `options`, and goes to `onCancel`.
  const config = { options: ['全部货品', '指定货品'], cancelButtonIndex: 1 };
  await act(() => ActionSheet.showActionSheetWithOptions(config, callback, onCancel));
  // Pressed twice without a pause; the sheet must answer once.
  press(text);
  press(text);
  await pass(500);
  expect(callback.mock.calls).toEqual(expected === undefined ? [] : [[expected]]);
  expect(onCancel).toHaveBeenCalledTimes(expected === undefined ? 1 : 0);
});

/**
 * jsdom lays nothing out, so each element measures 0 by 0. A menu is placed beside the element
 * that opens it, and this gives it a size to go by.
 */
const isDrawn = () =>
  vi
    .spyOn(Element.prototype, 'getBoundingClientRect')
    .mockReturnValue({ left: 0, top: 0, width: 390, height: 50 } as DOMRect);

/**
 * Has no items until `read` brings some, which it does by setting the state of the owner. The menu
 * gets them as a changed prop and not as a result of `read`.
 */
function ShopMenu({ ask }: { ask: () => Promise<string> }) {
  const [shop, setShop] = useState<string>();
  return (
    <DropdownMenu
      items={shop ? [{ key: 12, title: shop }] : undefined}
      read={async () => setShop(await ask())}
      onSelectItem={() => {}}
    >
      <Text>调入店铺</Text>
    </DropdownMenu>
  );
}

test('a menu whose options could not be read asks for them when it is pressed again', async () => {
  isDrawn();
  const ask = vi.fn().mockRejectedValueOnce(new Error('没有网络')).mockResolvedValue('万象城店');
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <ShopMenu ask={ask} />
    </SafeAreaProvider>,
  );
  press('调入店铺');
  await pass(500);
  // Undefined items mean not read yet. After a failure the reason is shown, and not that there is
  // nothing to choose from.
  expect([shows('没有网络'), shows(t('noData'))]).toEqual([true, false]);
  press(t('confirm'));
  await pass(500);
  press('调入店铺');
  await pass(500);
  expect(shows('万象城店')).toBe(true);
  press('调入店铺');
  await pass(500);
  // The third press finds the items already there, so it doesn't ask again.
  expect(ask).toHaveBeenCalledTimes(2);
});

test('a list that has nothing to choose from says so', async () => {
  isDrawn();
  // An empty list, unlike an undefined one, is an answer, and there is nothing to read.
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <DropdownMenu items={[]} onSelectItem={() => {}}>
        <Text>调入店铺</Text>
      </DropdownMenu>
    </SafeAreaProvider>,
  );
  press('调入店铺');
  await pass(500);
  expect(shows(t('noData'))).toBe(true);
});
