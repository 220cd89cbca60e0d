import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { KeyboardToolsBarStore } from '../../../components/form/KeyboardToolsBarStore';
import { plainField } from '../../../components/form/plainField';
import { Touchable } from '../../../components/form/Touchable';
import { IconFont } from '../../../components/icons/IconFont';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import type { ChosenSpec } from '../../specs/ColorSizeStore';
import { skuKey } from '../skuKey';
import type { QrStore } from './QrStore';

interface Props {
  item: ChosenSpec;
  store: QrStore;
  isEdit: boolean;
  /** Reads the code of one size with the camera. */
  onScan: (key: string) => void;
  conflictOf?: (barcode: string) => string;
}

const nameOf = ({ codeName, name }: ChosenSpec) => codeName || name;

/** The barcodes of one colour. */
export function QrCodeColorCell({ item, store, isEdit, onScan, conflictOf }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.block}>
      <View style={styles.row}>
        <Text style={styles.color} numberOfLines={1}>
          {nameOf(item)}
        </Text>
      </View>
      {store.sizes.map((size) => (
        <BarcodeRow
          key={size.codeValue}
          title={`${nameOf(item)} ${nameOf(size)}`}
          size={nameOf(size)}
          sku={skuKey({ colorId: item.codeValue, sizeId: size.codeValue })}
          store={store}
          isEdit={isEdit}
          onScan={onScan}
          conflictOf={conflictOf}
        />
      ))}
    </View>
  );
}

interface RowProps extends Omit<Props, 'item'> {
  title: string;
  size: string;
  sku: string;
}

const BarcodeRow = observer(function BarcodeRow(props: RowProps) {
  const { title, size, sku, store, isEdit, onScan, conflictOf } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const code = store.codeOf(sku);
  const conflict = code && conflictOf?.(code.trim());
  const toolbar = KeyboardToolsBarStore.shared();

  function begin() {
    store.select(sku);
    toolbar.showField({ title, value: code, placeholder: title });
  }

  function end() {
    store.leave();
    toolbar.update('');
  }

  function change(text: string) {
    store.change(sku, text);
    toolbar.showField({ title, value: text, placeholder: title });
  }

  return (
    <View style={styles.row}>
      <Text style={styles.size} numberOfLines={1}>
        {size}
      </Text>
      <TextInput
        style={[styles.code, (conflict || store.repeated.has(code.trim())) && styles.wrong]}
        accessibilityLabel={`${title} ${t('barcode')}`}
        value={code}
        editable={isEdit}
        placeholder={isEdit ? t('barcodeHint') : ''}
        placeholderTextColor={colors.qk_quaternaryInfoColor}
        selectionColor={colors.qk_primaryColor}
        autoCapitalize="none"
        autoCorrect={false}
        maxLength={50}
        // A scanner at a computer types its code here: it replaces the old one.
        selectTextOnFocus
        onFocus={begin}
        onBlur={end}
        onChangeText={change}
      />
      {conflict ? (
        <Text style={styles.conflict} numberOfLines={2}>
          {conflict}
        </Text>
      ) : null}
      {isEdit && (
        <Touchable
          hitSlop={12}
          accessibilityRole="button"
          accessibilityLabel={`${title} ${t('scan')}`}
          onPress={() => onScan(sku)}
        >
          <IconFont name="ic_scan" size={20} color={colors.qk_secondaryInfoColor} />
        </Touchable>
      )}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    block: { marginTop: 10 },
    row: {
      height: 46 * ScreenScale.heightScale(),
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    color: { ...text.heading, flex: 1 },
    size: { ...text.name, width: 60 * ScreenScale.widthScale() },
    code: { ...text.value, ...plainField, flex: 1, height: '100%' },
    wrong: { color: colors.qk_redColor },
    conflict: { ...text.caption, maxWidth: '40%', color: colors.qk_redColor },
  });
}
