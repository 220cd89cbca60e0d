/*
 * Gathers the form cells on one page and lets them be filled in, checked and saved to a line of
 * text. The text fields of the goods share one state object that set changes field by field, while
 * the switch, unit, season and password have a state each. Cells above the save button scroll;
 * keyboardShouldPersistTaps lets a tap on a control work while the keyboard is open. Saving reads
 * the goods through a state updater, so it also sees changes queued just before the press.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { Label } from '../../components/form/Label';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { RemarkView } from '../../components/form/RemarkView';
import { SecretTextInput } from '../../components/form/SecretTextInput';
import { TextWithArrowView } from '../../components/form/TextWithArrowView';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { DropdownMenu } from '../../components/popup/DropdownMenu';
import { TipModal } from '../../components/popup/TipModal';
import { Toast } from '../../components/popup/Toast';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { useTheme } from '../../components/theme/ThemeKit';

/**
 * Numbers are kept as text, because that is what the cells show and report. The type of set is
 * derived from this object, so a new field belongs here first. The empty stock lets its
 * placeholder show.
 */
const start = { name: '亚麻短袖衬衫', price: '159', stock: '', phone: '13800138000', rem: '' };
/**
 * The menu hands back the chosen item and its title is stored, not its key, so the unit state
 * starts as 件 to match the first title.
 */
const units = [
  { key: 'piece', title: '件' },
  { key: 'set', title: '套' },
  { key: 'pair', title: '双' },
];

export default function Forms() {
  const { colors } = useTheme();
  // The price cell checks text before it is taken: null means accepted, a string is the message.
  // '159' passes, while '0' and an empty text both fail because Number gives 0 for them.
  const [goods, setGoods] = useState(start);
  const [onSale, setOnSale] = useState(true);
  const [unit, setUnit] = useState('件');
  // Empty until a choice is made, so that the cell starts with its placeholder.
  const [season, setSeason] = useState('');
  const [password, setPassword] = useState('secret1');
  const [saved, setSaved] = useState('');
  // Merges into the latest state rather than the one seen at render time, so two fields changed
  // before the next render are both kept. For example, set({ price: '169' }) leaves name and stock
  // as they were.
  const set = (fields: Partial<typeof start>) => setGoods((old) => ({ ...old, ...fields }));
  // The action sheet answers with an index into this list, so index 1 stores 夏季. The options shown
  // and the list read from must stay the same array.
  const seasons = ['春季', '夏季', '秋季', '冬季'];

  return (
    <View style={styles.page}>
      <ScrollView keyboardShouldPersistTaps="handled">
        <SeparatorLine height={10} transparent />
        <FormEditorCell
          title="货品名称"
          required
          showSeparator
          placeholder="请输入货品名称"
          value={goods.name}
          onValueChange={(name) => set({ name })}
        />
        <FormEditorCell
          title="零售价"
          type="number"
          needRound
          showSeparator
          valSubfix=" 元"
          value={goods.price}
          onValueChangeCheck={(text) => (Number(text) > 0 ? null : '价格必须大于0')}
          onValueChange={(price) => set({ price })}
        />
        <FormEditorCell
          title="初始库存"
          type="number"
          onlyInteger
          negativeEnable={false}
          showSeparator
          placeholder="只能输入整数"
          value={goods.stock}
          onValueChange={(stock) => set({ stock })}
        />
        <FormEditorCell
          title="适用季节"
          showSeparator
          hintMessage="季节用于筛选货品和生成季节销售报表。"
          placeholder="请选择"
          value={season}
          onPress={() =>
            ActionSheet.showActionSheetWithOptions({ options: seasons }, (index) =>
              setSeason(seasons[index]),
            )
          }
        />
        <FormEditorCell
          title="联系电话"
          type="phone"
          showSeparator
          value={goods.phone}
          onValueChange={(phone) => set({ phone })}
        />
        <FormEditorCell title="创建时间" type="dateTime" value="2026-12-22 09:30:00" readOnly />
        <SeparatorLine height={10} transparent />
        <FormSwitchCell title="上架销售" value={onSale} onValueChange={setOnSale} />
        <SeparatorLine />
        <FormSwitchCell title="会员专享" value={false} readOnly hintMessage="升级后可用" />
        <SeparatorLine height={10} transparent />
        <ListViewTextArrowCell
          title="供应商"
          isRequired
          value="杭州青禾服饰"
          tapHandler={() => TipModal.show({ title: '供应商', contentText: '杭州青禾服饰' })}
        />
        <SeparatorLine />
        <ListViewTextArrowCell
          title="计量单位"
          arrowHidden
          accessoryView={
            <DropdownMenu items={units} onSelectItem={(item) => setUnit(item.title)}>
              <Text style={{ color: colors.qk_primaryColor, fontSize: ScreenScale.fontSize(15) }}>
                {unit} ▾
              </Text>
            </DropdownMenu>
          }
        />
        <SeparatorLine />
        <TextWithArrowView
          textName="所属门店"
          textValue="湖滨店"
          onArrowClick={() => Toast.show('湖滨店')}
        />
        <SeparatorLine height={10} transparent />
        <RemarkView value={goods.rem} onChangeText={(rem) => set({ rem })} />
        <View style={styles.texts}>
          <Label
            value="13800138000"
            type="phone"
            secret
            style={{ color: colors.qk_primaryInfoColor }}
          />
          <SecretTextInput
            secret
            secretValue={password}
            placeholder="密码"
            onChangeText={setPassword}
          />
        </View>
      </ScrollView>
      <Text testID="saved" style={[styles.saved, { color: colors.qk_tertiaryInfoColor }]}>
        {saved}
      </Text>
      <ConfirmButton
        style={styles.save}
        text="保存"
        onClick={() =>
          // What was typed last arrives with the state that follows this press.
          setGoods((last) => {
            // React may run an updater while rendering, where setting another state is not
            // allowed, so the write to saved is put off to a microtask. An updater may also run
            // twice in strict mode, which does no harm as the same text is written again. With the
            // starting values the text is the name, then 159, then a trailing space for the empty
            // stock.
            queueMicrotask(() => setSaved(`${last.name} ${last.price} ${last.stock}`));
            // The state is read here, not changed. Returning the same object tells React that
            // goods needs no update, and returning nothing would wipe the form.
            return last;
          })
        }
      />
      <CustomKeyboardToolbar />
    </View>
  );
}

/**
 * The font size in saved is worked out once, when the module loads. Theme colours can change
 * between renders, so they are added inline in the component instead.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  texts: { padding: 20, gap: 8 },
  saved: { textAlign: 'center', fontSize: ScreenScale.fontSize(12) },
  save: { margin: 16 },
});
