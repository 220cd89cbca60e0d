import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { NumberField } from '../../components/form/NumberField';
import { Touchable } from '../../components/form/Touchable';
import { SwipeRow } from '../../components/list/SwipeRow';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { seesCosts } from '../../core/rights/seesCosts';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { StorageType } from '../../goods/editor/ScanStorageTypes';
import type { ChosenSpec } from '../../goods/specs/ColorSizeStore';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { SkuRow } from './ScanPreview';
import type { ScanStorageStoreV2 } from './ScanStorageStoreV2';
import type { ScanStyle } from './ScanStyle';

interface Props {
  store: ScanStorageStoreV2;
  style: ScanStyle;
  navigation: ScreenProps['navigation'];
  /** Which of the style's rows. */
  place: number;
}

/** One colour and size of a style. A typed number draws nothing but the rows of its style. */
export const ScanStorageSKUItemCell = observer(function ScanStorageSKUItemCell(props: Props) {
  const { store, style, navigation, place } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const row = style.rows[place];
  if (!row) return null;
  const { edits, storageType, enableScanEditNum } = store;
  const { color, size, num, price = 0, money = 0 } = row;
  const title = `${color} ${size}`;
  const isNone = style.isMerged && !num;

  function refusal(spec: Partial<SkuRow>) {
    const wanted = { ...row, ...spec };
    const other = style.leftRows.find(
      ({ colorId, sizeId }) => colorId === wanted.colorId && sizeId === wanted.sizeId,
    );
    const hint = other && `${other.color} ${other.size}`;
    return hint && t('duplicate_color_size_details_prompt', { hint });
  }

  const chooseSpec = (kind: 'color' | 'size') => {
    const specOf = ({ codeValue, codeName, name }: ChosenSpec): Partial<SkuRow> =>
      kind === 'color'
        ? { colorId: Number(codeValue), color: codeName || name }
        : { sizeId: Number(codeValue), size: codeName || name };
    navigation.navigate(kind === 'color' ? 'ColorScreen' : 'SizeScreen', {
      mode: 'choice',
      isFilter: true,
      singleSelection: true,
      hasSelectColors: [],
      hasSelectSizes: [],
      onValidCallBack([chosen]: ChosenSpec[]) {
        const msg = chosen && refusal(specOf(chosen));
        return { status: !msg, msg };
      },
      selectCallBack([chosen]: ChosenSpec[]) {
        if (chosen) edits.updateCustomSizeOrColorEdit(style, row, specOf(chosen));
      },
    });
  };

  async function remove() {
    const isTicket = storageType === StorageType.AI;
    const message = t(isTicket ? 'confirm_delete_detail' : 'confirmDontImportDetail');
    const isSure = await asyncConfirmAlert({
      title: t('reminder'),
      message,
      showCancelBtn: true,
    });
    try {
      if (isSure) edits.delSKU(style, row);
    } catch (error) {
      showError(error);
    }
  }

  const spec = (kind: 'color' | 'size', text: string) => (
    <Touchable
      style={styles.column}
      disabled={style.isMerged}
      accessibilityRole="button"
      onPress={() => chooseSpec(kind)}
    >
      <Text style={[styles.text, !text && styles.missing]} numberOfLines={1}>
        {text || t(kind)}
      </Text>
    </Touchable>
  );

  return (
    <View style={styles.frame}>
      <SwipeRow rightActions={[{ text: t('delete'), onPress: remove }]}>
        <View style={styles.row}>
          {spec('color', color)}
          {spec('size', size)}
          <View style={styles.column}>
            {enableScanEditNum ? (
              <NumberField
                title={`${title} ${t('quantity')}`}
                value={num}
                onlyInteger
                negativeEnable={!store.convertToOrder}
                style={[styles.field, isNone && styles.none]}
                onChange={(typed) => edits.updateCustomSkuNumEdit(style, row, typed)}
              />
            ) : (
              <Text style={[styles.text, isNone && styles.none]}>{num}</Text>
            )}
          </View>
          {seesCosts() ? (
            <>
              <View style={styles.column}>
                <NumberField
                  title={`${title} ${t('purchasePrice')}`}
                  value={price}
                  isMoney
                  style={styles.field}
                  onChange={(typed) => {
                    edits.updateCustomPriceEdit(style, row, typed).catch(showError);
                  }}
                />
              </View>
              <View style={styles.column}>
                <Text style={styles.text} numberOfLines={1}>
                  {moneyText(money)}
                </Text>
              </View>
            </>
          ) : null}
        </View>
      </SwipeRow>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    frame: { marginHorizontal: 12, overflow: 'hidden' },
    row: {
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 8,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    column: { flex: 1, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 2 },
    text: text.body,
    field: { width: 56 },
    missing: { color: colors.qk_redColor },
    none: { color: colors.qk_redColor },
  });
}
