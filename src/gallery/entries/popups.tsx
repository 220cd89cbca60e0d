/*
 * Shows a page of buttons that open popups: alerts, toasts, banners, sheets and prompts. A nested
 * table drives it: the outer key becomes a section heading, the inner key a button label, and the
 * function behind it the press handler. Nothing is kept in React state, because the popups are
 * opened by calls from plain functions. Where a popup reports back, its callback usually shows a
 * toast, so that the chosen path can be seen on screen.
 */
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { Alert } from '../../components/popup/Alert';
import { AppAlert } from '../../components/popup/AppAlert';
import { FlashNotice } from '../../components/popup/FlashNotice';
import { PopupHost } from '../../components/popup/PopupHost';
import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { Toast } from '../../components/popup/Toast';
import { userAlert } from '../../components/popup/userAlert';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { useTheme } from '../../components/theme/ThemeKit';
import { Section } from '../Section';

/**
 * One heading line and 30 item lines, A1001 to A1030, to make an alert taller than its usual
 * one-line messages.
 */
const longMessage =
  '以下货品库存不足，继续保存后库存将为负数：\n' +
  Array.from({ length: 30 }, (_, n) => `A${1001 + n}  连衣裙  红色  M  库存 0`).join('\n');

/**
 * The keys serve as visible text and as React keys, so a name may occur only once within its
 * group. Buttons appear in the order written here, since object entries keep insertion order for
 * names like these.
 */
const actions: Record<string, Record<string, () => void>> = {
  Alerts: {
    提示: () => AppAlert.alert('请先选择客户'),
    确认: () =>
      AppAlert.alert('提示', '单据尚未保存，确定要离开吗？', [
        { text: '继续编辑' },
        { text: '离开', onPress: () => Toast.show('已离开') },
      ]),
    多个按钮: () =>
      AppAlert.alert('扫码支付', '支付结果未知', [
        { text: '重新查询' },
        { text: '换一种方式支付' },
        { text: '作废', style: 'destructive' },
      ]),
    // Both buttons are passed as empty objects, so neither a label nor a handler comes from here.
    长文本: () => AppAlert.alert('库存不足', longMessage, [{}, {}]),
    输入: () =>
      Alert.alertInput({
        title: '备注',
        placeholder: '请输入备注',
        buttons: [{ text: '取消' }, { text: '确定', onPress: (text) => Toast.show(text ?? '') }],
      }),
    // The promise settles both ways: it resolves for the first toast and rejects for the second.
    // Passing the second handler to `then` also keeps a cancelled question from becoming an
    // unhandled rejection.
    不再提示: () => {
      userAlert({ message: '修改后赠送的优惠券不会变化', key: 'gallery', docId: '1' }).then(
        () => Toast.show('已确认'),
        () => Toast.show('已取消'),
      );
    },
  },
  Toasts: {
    文字: () => Toast.show('已复制'),
    长文字: () => Toast.show('当前账号没有修改价格的权限，请联系管理员开通'),
    // The success toast follows 1500 ms after the loading one, in place of the request that would
    // normally lie between them.
    加载: () => {
      Toast.loading('正在保存');
      setTimeout(() => Toast.success('保存成功'), 1500);
    },
    // Puts a question over a loading toast that has no timer. 停止 shows its own toast from the
    // callback of `dismiss`, not right after the call, so that the two steps don't run at once. 继续
    // has no handler here and leaves the loading toast alone.
    加载时询问: () => {
      Toast.loading('正在删除');
      AppAlert.alert('提示', '设备没有响应', [
        { text: '停止', onPress: () => Toast.dismiss(() => Toast.show('已停止')) },
        { text: '继续' },
      ]);
    },
    成功: () => Toast.success('保存成功'),
    失败: () => Toast.fail('保存失败'),
  },
  Banners: {
    消息: () =>
      FlashNotice.info({ message: '今日营业日报', description: '销售额 ¥12,680，共 36 单' }),
    完成: () => FlashNotice.success({ message: '同步完成' }),
    警告: () => FlashNotice.warning({ message: '打印机缺纸' }),
    错误: () => FlashNotice.fail({ message: '收款失败', description: '点击关闭' }),
  },
  'Sheets and prompts': {
    // The callback gets an index, not the label of the option, and the toast prints that index
    // unchanged.
    选项: () =>
      ActionSheet.showActionSheetWithOptions(
        { title: '请选择', options: ['拍照', '从相册选择'], cancelText: '取消' },
        (index) => Toast.show(`选择了 ${index}`),
      ),
    输入框: () =>
      PromptInputDialog.show({
        title: '手机号',
        subTitle: '用于接收电子小票',
        hint: '请输入手机号',
        keyboardType: 'numeric',
        onConfirm: (text) => Toast.show(text),
      }),
    安全码: () =>
      PromptInputDialog.show({
        title: '安全码',
        hint: '请输入安全码',
        secureTextEntry: true,
        noDismissWhenCheckFail: true,
        // Returns the outcome of the check to the dialog: a matching text gives true without a
        // toast, while a different one shows the toast and gives false. Keep the boolean result
        // when changing this, since the handler has no other way to tell the dialog that the text
        // was refused.
        onConfirm: (text) => {
          if (text !== '1234') Toast.show('安全码错误，请重新输入');
          return text === '1234';
        },
      }),
    // With `maskClosable` off, the way out offered here is the button inside `Waiting`, which
    // leads to `PopupHost.hide()`.
    弹层上的提示: () => PopupHost.show(<Waiting />, { maskClosable: false }),
  },
};

/**
 * Content for `PopupHost` that raises an alert of its own, so that two layers are open together.
 * 返回 in the alert hides the layer below it; 继续等等 has no handler, so this content stays.
 */
function Waiting() {
  const { colors } = useTheme();
  return (
    <View style={[styles.waiting, { backgroundColor: colors.qk_popupPrimaryBackgroundColor }]}>
      <Text style={{ color: colors.qk_primaryInfoColor }}>等待顾客付款</Text>
      <Action
        title="超时"
        onPress={() =>
          AppAlert.alert('提示', '付款超时', [
            { text: '返回', onPress: () => PopupHost.hide() },
            { text: '继续等等' },
          ])
        }
      />
    </View>
  );
}

/**
 * Serves both the page's table and the button inside `Waiting`, so a change of its look shows in
 * both places.
 */
function Action({ title, onPress }: { title: string; onPress: () => void }) {
  const { colors } = useTheme();
  return (
    <Pressable
      role="button"
      onPress={onPress}
      style={[styles.action, { borderColor: colors.qk_secondaryButtonBorderColor }]}
    >
      <Text style={{ fontSize: ScreenScale.fontSize(14), color: colors.qk_primaryInfoColor }}>
        {title}
      </Text>
    </Pressable>
  );
}

/**
 * Turns the table into sections. Each function goes straight to `onPress`; the press event that
 * comes with it is ignored, because the table's functions take no parameters.
 */
export default function Popups() {
  return (
    <ScrollView>
      {Object.entries(actions).map(([title, group]) => (
        <Section key={title} title={title} style={styles.wrap}>
          {Object.entries(group).map(([name, run]) => (
            <Action key={name} title={name} onPress={run} />
          ))}
        </Section>
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  wrap: { flexDirection: 'row', flexWrap: 'wrap', gap: 12 },
  action: { paddingHorizontal: 16, paddingVertical: 10, borderRadius: 20, borderWidth: 1 },
  waiting: { width: 280, padding: 24, gap: 16, borderRadius: 14, alignItems: 'center' },
});
