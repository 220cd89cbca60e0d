/*
 * Tries out dialogs that return an answer, and beside them two form parts that need state. Each
 * button runs a function of the `questions` table, and most of these pass the result on to
 * `answer`, which shows it as a toast. Some functions first prepare shared data, in the store or
 * in app storage, before they open their dialog. The radio cell and the blinking text are
 * controlled by the page's own state instead.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { BillCancellationModal } from '../../bill/refund/BillCancellationModal';
import { OrderQRCodePayDialog } from '../../bill/refund/OrderQRCodePayDialog';
import { SecurityCodePrompt } from '../../bill/refund/SecurityCodePrompt';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { FlashingText } from '../../components/form/FlashingText';
import { FormRadioCell } from '../../components/form/FormRadioCell';
import { AreaPicker } from '../../components/picker/AreaPicker';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { Toast } from '../../components/popup/Toast';
import { AppStorage } from '../../core/AppStorage';
import { STORAGE_REGION_KEY } from '../../core/parameters/systemLoaders';
import { stores } from '../../core/stores';
import { Section } from '../Section';

/**
 * A tree of three levels: province, city, district. 香港特别行政区 has an empty list of children, which
 * gives the picker a province without cities to deal with under `hideWithoutCity`.
 */
const regions = [
  {
    label: '浙江省',
    children: [
      {
        label: '杭州市',
        children: [{ label: '上城区' }, { label: '西湖区' }, { label: '余杭区' }],
      },
      { label: '宁波市', children: [{ label: '海曙区' }, { label: '江北区' }] },
    ],
  },
  { label: '香港特别行政区', children: [] },
  { label: '广东省', children: [{ label: '广州市', children: [{ label: '天河区' }] }] },
];

const warning = '请输入“确认清空”';

/**
 * JSON keeps the types apart in the toast: the text "true" appears in quotes, the boolean true
 * without them.
 */
const answer = (value: unknown) => Toast.show(JSON.stringify(value));

/**
 * The result type is `unknown` because some functions return a promise and others whatever the
 * dialog's `show` returns.
 */
const questions: Record<string, () => unknown> = {
  // Writes the code into the shared store before the prompt opens, so `stores.commonStore` must
  // exist by then. The value stays in the store after the prompt has closed.
  安全码: async () => {
    stores.commonStore.securityCode = '2468';
    answer(await SecurityCodePrompt.show());
  },
  // All four flags are set, so the modal has to deal with coupon, granted coupon, groupon and cash
  // at the same time.
  作废: () =>
    BillCancellationModal.show({
      item: { usedCoupon: true, hasGrantCoupon: true, hasBillGroupon: true, hasBilledCash: true },
      title: '确定作废此单据，并自动退款给客户吗？',
      onConfirmCb: answer,
    }),
  余额不足: () =>
    OrderQRCodePayDialog.show({
      qrcodeURL: 'https://example.com/topUp?token=1',
      title: '退款失败',
      subtitle: '店铺余额不足，请扫码充值',
      canDismissOnClickBg: true,
    }),
  确认: async () =>
    answer(await asyncConfirmAlert({ message: '有 3 款货品数量为 0', showCancelBtn: true })),
  // The picker is passed a selection but no list of regions, so the regions go into storage first,
  // and the save is awaited before the picker opens. The selection names one label per level from
  // the top down and must be a path that exists in `regions`.
  省市区: async () => {
    await AppStorage.save({ key: STORAGE_REGION_KEY, data: regions });
    const selectedValue = ['浙江省', '宁波市', '江北区'];
    AreaPicker.show({ selectedValue, hideWithoutCity: true, onConfirm: answer });
  },
};

export default function Questions() {
  // Holds the key of an option, not its position: 1 selects 当天 at the start.
  const [period, setPeriod] = useState(1);
  // The button in the last section flips this, so the first press starts the blinking and the
  // second one ends it.
  const [isFlashing, setFlashing] = useState(false);
  return (
    <ScrollView>
      <Section title="Dialogs" style={styles.buttons}>
        {Object.entries(questions).map(([title, ask]) => (
          <ConfirmButton style={styles.button} key={title} text={title} onClick={ask} />
        ))}
      </Section>
      <Section title="One of a few" style={styles.row}>
        <FormRadioCell
          title="有效期"
          options={[
            { key: 1, title: '当天' },
            { key: 2, title: '当周' },
            { key: 3, title: '当月' },
          ]}
          selectedItem={period}
          onValueChanged={setPeriod}
        />
      </Section>
      <Section title="A text that blinks" style={styles.buttons}>
        <FlashingText flashing={isFlashing}>{warning}</FlashingText>
        <ConfirmButton style={styles.button} text="闪烁" onClick={() => setFlashing(!isFlashing)} />
      </Section>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  button: { height: 40, paddingHorizontal: 20 },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 12 },
  row: { padding: 0 },
});
