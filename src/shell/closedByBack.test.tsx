// @vitest-environment jsdom

import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { beforeAll, expect, test, vi } from 'vitest';
import { LineParticulars } from '../bill/details/cells/LineParticulars';
import { PaySumPopup } from '../bill/history/PaySumPopup';
import { CalculatorChange } from '../bill/paying/change/CalculatorChange';
import { StoredPayCodeDialog } from '../bill/paying/stored/StoredPayCodeDialog';
import { BillCancellationModal } from '../bill/refund/BillCancellationModal';
import { OrderQRCodePayDialog } from '../bill/refund/OrderQRCodePayDialog';
import { ElectronicTicketModal } from '../bill/success/ElectronicTicketModal';
import { SmsGiveAwayNotifyView } from '../bill/success/SmsGiveAwayNotifyView';
import { SmsGiveAwayView } from '../bill/success/SmsGiveAwayView';
import { openTestShop } from '../bill/testShop';
import { InviteConnectModal } from '../chain/links/InviteConnectModal';
import { InviteConnectStore } from '../chain/links/InviteConnectStore';
import { InviteConnectSuccessModal } from '../chain/links/InviteConnectSuccessModal';
import { UnbindModal } from '../chain/upstreams/UnbindModal';
import { showCustomDoubleLineDlg } from '../components/popup/InputDoubleLineDlg';
import { MultiInputDialog } from '../components/popup/MultiInputDialog';
import { PopupHost } from '../components/popup/PopupHost';
import { PromptInputDialog } from '../components/popup/PromptInputDialog';
import { RemindType, RemindView } from '../components/reminder/RemindView';
import { LocalEventKeys } from '../core/parameters/LocalSettings';
import { SVIPBillCancellationModal } from '../customer/paidRanks/SVIPBillCancellationModal';
import { SVIPRankRecordDetailStore } from '../customer/paidRanks/SVIPRankRecordDetailStore';
import { AdvancedAlert } from '../customer/points/AdvancedAlert';
import { AddServiceContent } from '../getGoods/free/AddServiceContent';
import { CustomerNotRemindAlert } from '../goods/editor/CustomerNotRemindAlert';
import { ShopsWithoutGoodsDialog } from '../goods/editor/ShopsWithoutGoodsDialog';
import { createPasswordCheck } from '../home/guides/createPasswordCheck';
import { FaceGuideDialog } from '../home/guides/FaceGuideDialog';
import { PasswordConfirmDialog } from '../home/guides/PasswordConfirmDialog';
import { ReportRequestModal } from '../home/notices/reports/ReportRequestModal';
import { LaunchStore } from '../login/launch/LaunchStore';
import { PasswordSvc } from '../login/PasswordSvc';
import { PushSaleOrderModal } from '../message/PushSaleOrderModal';
import { OverlayHost } from '../platform/overlay';
import { stillness } from '../platform/stillness';
import { PeripheralsError } from '../print/bluetooth/PeripheralsError';
import { PeripheralsErrorDealSvc } from '../print/bluetooth/PeripheralsErrorDealSvc';
import { chooseTemplate } from '../print/ModelView';
import { ClearDataRemindView } from '../settings/clearing/ClearDataRemindView';
import { ClearDataSMSCodeView } from '../settings/clearing/ClearDataSMSCodeView';
import { AuthAccountInfoDialog } from '../staff/login/AuthAccountInfoDialog';
import { PerformanceModal } from '../statistics/staff/PerformanceModal';
import { PasterQrModal } from '../stickers/pasters/PasterQrModal';
import { TitleChangeModal } from '../stickers/pasters/TitleChangeModal';
import { addCheckBill } from '../stock/check/addCheckBill';
import { CheckPlanDealModal } from '../stock/check/CheckPlanDealModal';
import { InventoryRemindModal } from '../stock/upstreamRequisition/InventoryRemindModal';

// It ships its sources, which only the application's bundler reads.
vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));

/**
 * Given from the start because `SafeAreaProvider` shows its children only once it knows the
 * insets, and jsdom measures no layout that could supply them.
 */
const metrics = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};

/**
 * What the handlers of the open dialog have reported, in order. `leave` replaces the array at the
 * start of each run.
 */
let told: string[] = [];
/**
 * Returns a handler that notes `what` when it is called and ignores its arguments. It looks up
 * `told` at that moment, so handlers that were made while the table was built still write into the
 * array of the current run.
 */
const tell = (what: string) => () => void told.push(what);

/**
 * Shared by the two dialogs that ask for input of this kind. `onConfirm` reports, so a Back that
 * confirmed by mistake would show up in the comparison.
 */
const password = { title: '密码', options: [{ hint: '密码' }], onConfirm: tell('confirmed') };
const request = { chainName: '总部', chainUniCode: 'c', rows: [{ shopId: 11, shopName: '一店' }] };
/**
 * `as const` keeps the icon's name a literal type and not just a string. The handler for declining
 * is added where the dialog is opened, since both tests that use the guide want to hear of it.
 */
const guide = { icon: 'ic_face', title: '刷脸登录', message: '', onConfirm: tell('on') } as const;
const pushed = { title: '批发商', figures: [], rows: [] };

/** All that a tap beside them doesn't close: the button for who doesn't want it, if there is one, and how it opens. */
const DIALOGS: [file: string, button: string | undefined, open: () => unknown][] = [
  ['bill/details/cells/LineParticulars', '关闭', () => LineParticulars.show({} as never)],
  [
    'bill/history/PaySumPopup',
    '确定',
    () => PaySumPopup.show({ title: '实收', accounts: [], others: [] }),
  ],
  [
    'bill/paying/change/CalculatorChange',
    '取消',
    () => CalculatorChange.show({ value: 80, onFinishPayment: tell('paid') }),
  ],
  [
    'bill/paying/stored/StoredPayCodeDialog',
    '关闭',
    () =>
      StoredPayCodeDialog.show({
        mobile: '13800000000',
        subTitle: '¥80',
        // Neither handler reports anything, so the one thing this dialog can tell is that its
        // promise has settled.
        onSendVerifyCode: async () => undefined,
        onConfirm: async () => undefined,
      }).then(tell('gone')),
  ],
  [
    'bill/refund/BillCancellationModal',
    '否',
    () => BillCancellationModal.show({ item: {}, title: '作废', onConfirmCb: tell('cancelled') }),
  ],
  [
    'bill/refund/OrderQRCodePayDialog',
    '取消',
    () =>
      OrderQRCodePayDialog.show({ qrcodeURL: 'x', title: '充值', onCancelCallback: tell('gone') }),
  ],
  ['bill/success/ElectronicTicketModal', '关闭', () => ElectronicTicketModal.show({})],
  [
    'bill/success/SmsGiveAwayNotifyView',
    '知道了',
    () =>
      SmsGiveAwayNotifyView.show(
        { whenId: '', smsBalance: '9', onDone: PopupHost.hide, onBuy: tell('bought') },
        tell('gone'),
      ),
  ],
  [
    'bill/success/SmsGiveAwayView',
    '关闭',
    () => SmsGiveAwayView.show({ onReceive: tell('received') }, tell('gone')),
  ],
  [
    'chain/links/InviteConnectModal',
    '关闭',
    () => InviteConnectModal.show({ store: new InviteConnectStore() }),
  ],
  [
    'chain/links/InviteConnectSuccessModal',
    '选择店铺',
    () =>
      InviteConnectSuccessModal.show({
        title: '已连接',
        note: '',
        action: '选择店铺',
        outerClose: tell('goes on'),
      }),
  ],
  [
    'chain/upstreams/UnbindModal',
    '关闭',
    () => UnbindModal.show({ refreshHandle: tell('unlinked') }),
  ],
  [
    'components/popup/InputDoubleLineDlg',
    '取消',
    () => showCustomDoubleLineDlg({ title: '分组', onConfirm: tell('typed') }),
  ],
  ['components/popup/MultiInputDialog', '取消', () => MultiInputDialog.show(password)],
  [
    'components/popup/PromptInputDialog',
    '取消',
    () =>
      PromptInputDialog.show({
        title: '备注',
        onConfirm: tell('typed'),
        onCancel: tell('cancelled'),
      }),
  ],
  [
    'components/reminder/RemindView',
    '关闭',
    () => RemindView.show({ msgType: RemindType.birthday, onPress: tell('opened') }),
  ],
  [
    'customer/paidRanks/SVIPBillCancellationModal',
    '否',
    () =>
      SVIPBillCancellationModal.show({
        store: new SVIPRankRecordDetailStore(1),
        title: '作废',
        onConfirm: tell('cancelled'),
      }),
  ],
  [
    'customer/points/AdvancedAlert',
    '取消',
    () => AdvancedAlert.show({ message: '清空积分', onConfirm: tell('cleared') }),
  ],
  ['getGoods/free/AddServiceContent', '关闭', () => AddServiceContent.show()],
  [
    'goods/editor/GoodsSaveFlow',
    '取消',
    () =>
      PopupHost.show(
        <CustomerNotRemindAlert
          title="提示"
          subTitle=""
          subTip=""
          showNotRemindKey={LocalEventKeys.GOODS_INIT_STOCK_REMIND}
          onPressConfirm={tell('saved')}
        />,
        { maskClosable: false },
      ),
  ],
  [
    'goods/editor/ShopsWithoutGoodsDialog',
    '取消',
    () => ShopsWithoutGoodsDialog.show({ shopList: [] }, tell('refused'), tell('agreed')),
  ],
  ['home/guides/createPasswordCheck', undefined, async () => (await createPasswordCheck()())?.()],
  [
    'home/guides/FaceGuideDialog',
    '暂不开启',
    () => FaceGuideDialog.show({ ...guide, onCancel: tell('declined') }),
  ],
  [
    'home/guides/PasswordConfirmDialog',
    '取消',
    () =>
      PasswordConfirmDialog.show({
        ...password,
        message: '',
        account: '',
        messageEnd: '',
        onCancel: tell('declined'),
      }),
  ],
  [
    'home/notices/reports/ReportRequestModal',
    '5分钟后提醒',
    () => ReportRequestModal.show({ request, onLater: tell('later') }),
  ],
  ['login/launch/LaunchStore', undefined, () => new LaunchStore().showAgreeModal()],
  [
    'message/PushSaleOrderModal',
    '关闭',
    () => PushSaleOrderModal.show(pushed, tell('stored'), tell('opened')),
  ],
  [
    'print/bluetooth/PeripheralsErrorDealSvc',
    '知道了',
    () =>
      PeripheralsErrorDealSvc.getInstance()
        .dealError(Object.assign(new PeripheralsError(), { bleEnable: false }))
        .then(tell('gone')),
  ],
  [
    'print/ModelView',
    '取消',
    () => chooseTemplate([]).then((template) => tell(`printed ${template}`)()),
  ],
  [
    'settings/clearing/ClearDataRemindView',
    '取消',
    () => ClearDataRemindView.show({ shopName: '', parts: [], onConfirm: tell('cleared') }),
  ],
  [
    'settings/clearing/ClearDataSMSCodeView',
    '取消',
    () => ClearDataSMSCodeView.show({ onCode: tell('typed') }),
  ],
  [
    // The password is shown this once.
    'staff/login/AuthAccountInfoDialog',
    undefined,
    () =>
      AuthAccountInfoDialog.show({
        password: '1',
        authAccount: '',
        staffName: '',
        onConfirm: tell('read'),
      }),
  ],
  ['statistics/staff/PerformanceModal', '我知道了～', () => PerformanceModal.show(tell('gone'))],
  ['stickers/pasters/PasterQrModal', '取消', () => PasterQrModal.show({ code: '1', shopName: '' })],
  [
    'stickers/pasters/TitleChangeModal',
    '取消',
    () => TitleChangeModal.show({ sticker: { code: '1', name: '', subTitle: '' } }),
  ],
  ['stock/check/addCheckBill', '取消', () => addCheckBill({} as never)],
  ['stock/check/CheckPlanDealModal', '暂不处理', () => CheckPlanDealModal.show(tell('booked'))],
  [
    'stock/upstreamRequisition/InventoryRemindModal',
    undefined,
    () =>
      InventoryRemindModal.show({
        data: [],
        isWr: false,
        autoModifyClick: tell('modified'),
        confirmClick: tell('insists'),
      }),
  ],
];

/** Their own tests try them, or one above does: they are alerts and reminders, or ask before they go. */
const OTHERS = [
  'bill/paying/scanPay/ScanPayWait',
  'bill/paying/scanPay/ScanPayWaitDialog',
  'components/guide/PreviewVideo',
  'home/notices/messages/prepareMessage',
  'home/notices/poster/findCampPoster',
  'login/agreement/AgreePrivacyModal',
];

// The shop is opened once for all dialogs, several of which create stores as they open.
beforeAll(async () => {
  await openTestShop();
  stillness.isWanted = true;
  // A fixed answer, so that whether a dialog about the password appears doesn't depend on the data
  // of the test shop.
  vi.spyOn(PasswordSvc, 'isSet').mockResolvedValue(false);
});

/**
 * There is no hardware key in jsdom; Escape on the window takes its place.
 */
const pressBack = () => fireEvent.keyDown(window, { key: 'Escape' });

/** What came of it, once the dialog was left in that way. */
async function leave(open: () => unknown, ...presses: (() => void)[]) {
  // Must come before the dialog opens, or reports of the run before would be counted again.
  told = [];
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <OverlayHost />
    </SafeAreaProvider>,
  );
  // `void` drops the promise on purpose. Some openers settle only when their dialog is gone, and
  // waiting for them here would never end, as the presses come afterwards.
  await act(async () => void open());
  // Some dialogs appear only after asynchronous steps, so this waits for one instead of expecting
  // it at once. An opener that shows nothing fails here.
  await screen.findByRole('dialog');
  // Each press gets an `act` of its own, so its effects are worked off before the next one comes.
  for (const press of presses) await act(async () => press());
  // Copied before the hiding below, which could make a dialog that is still open report something
  // that no press has caused.
  const left = { told: [...told], open: PopupHost.count().open };
  // Dialogs that withstand Back are still open here. They have to go, or they would be found and
  // counted in the next run.
  await act(() => PopupHost.hide());
  // One test may call `leave` twice, so the tree is taken down here and not only after the test.
  // Otherwise two hosts would show the same dialog.
  cleanup();
  return left;
}

test.each(DIALOGS)('Back leaves %s as its own button does', async (_file, button, open) => {
  const byBack = await leave(open, pressBack);
  // Without a way to decline, the dialog demands an answer: Back may neither close it nor set off
  // any handler, so nothing is told and one stays open.
  if (!button) {
    expect(byBack).toEqual({ told: [], open: 1 });
    return;
  }
  const byButton = await leave(open, () => {
    // Some buttons show a text, others only an icon with a label. If neither is found,
    // `getByLabelText` throws, so a renamed button fails the test instead of being passed over.
    fireEvent.click(screen.queryByText(button) ?? screen.getByLabelText(button));
  });
  // Checked on its own, since two dialogs that both stayed open would also be equal.
  expect(byButton.open).toBe(0);
  // Same reports and same number of open dialogs. For the face guide, for instance, both ways give
  // `declined` once and leave 0 open.
  expect(byBack).toEqual(byButton);
});

// Back follows the first press in both cases. Pressed twice it must decline just once, and after
// the button that agrees it must add nothing to `on`.
test.each([
  ['declines once, however often it is pressed', pressBack, ['declined']],
  [
    'no longer declines what was agreed to',
    () => fireEvent.click(screen.getByText('立即开启')),
    ['on'],
  ],
])('Back %s', async (_what, press, answers) => {
  // The other tests run with this switched on. Here it is off, so that the second press can meet a
  // dialog which is still on its way out.
  stillness.isWanted = false;
  await leave(
    () => FaceGuideDialog.show({ ...guide, onCancel: tell('declined') }),
    press,
    pressBack,
  );
  // Looks at `told` itself and not at the copy that `leave` returns, so a late report during the
  // final hiding would count as well.
  expect(told).toEqual(answers);
});

// Guards the table above: whoever writes a new dialog with this option has to add it there or to
// `OTHERS`, or this test fails and names the file.
test('each dialog that a tap beside it doesn’t close is tried', () => {
  const src = join(__dirname, '..');
  // Goes by the text of the sources, so the option is found only in this very spelling. Tests are
  // left out, this one among them, and so is everything whose path starts with `gallery`.
  const files = (readdirSync(src, { recursive: true }) as string[]).filter(
    (file) =>
      /(?<!\.test)\.tsx?$/.test(file) &&
      !file.startsWith('gallery') &&
      /maskClosable: false/.test(readFileSync(join(src, file), 'utf8')),
  );
  // The entries name the file that sets the option, which needn't be the one that draws the
  // dialog: `GoodsSaveFlow` stands for a `CustomerNotRemindAlert`.
  const tried = [...OTHERS, ...DIALOGS.map(([file]) => file)];
  // Paths lose their ending to match the table, so `bill/history/PaySumPopup.tsx` becomes
  // `bill/history/PaySumPopup`. Comparing the rest with an empty list makes a failure print the
  // files that are not covered.
  expect(
    files.map((file) => file.replace(/\.tsx?$/, '')).filter((file) => !tried.includes(file)),
  ).toEqual([]);
});
