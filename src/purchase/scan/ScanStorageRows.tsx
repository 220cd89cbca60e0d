import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { NumberField } from '../../components/form/NumberField';
import { Touchable } from '../../components/form/Touchable';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { seesCosts } from '../../core/rights/seesCosts';
import { type TextKey, t } from '../../core/texts/i18n';
import type { ChosenSpec } from '../../goods/specs/ColorSizeStore';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { ScanStorageStoreV2 } from './ScanStorageStoreV2';
import type { ScanStyle } from './ScanStyle';

interface Props {
  store: ScanStorageStoreV2;
  style: ScanStyle;
  navigation: ScreenProps['navigation'];
}

/** Heads the colours and sizes of a style; a number typed here holds for all of them. */
export const ScanStorageDetailsItemCell = observer(function ScanStorageDetailsItemCell({
  store,
  style,
}: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { edits, enableScanEditNum } = store;
  const caption = (key: TextKey) => <Text style={styles.caption}>{t(key)}</Text>;
  const isSeveral = style.rows.length > 1;
  return (
    <View style={styles.bar}>
      {caption('color')}
      {caption('size')}
      {enableScanEditNum && isSeveral ? (
        <View style={styles.column}>
          <NumberField
            title={t('scanAllNumbers')}
            placeholder={t('quantity')}
            onlyInteger
            negativeEnable={!store.convertToOrder}
            style={styles.field}
            onChange={(num) => edits.updateCustomSpuNumEdit(style, num)}
          />
        </View>
      ) : (
        caption('quantity')
      )}
      {seesCosts() ? (
        <>
          {isSeveral ? (
            <View style={styles.column}>
              <NumberField
                title={t('scanAllPrices')}
                placeholder={t('purchasePrice')}
                isMoney
                style={styles.field}
                onChange={(price) => {
                  edits.updateCustomPriceEdit(style, undefined, price).catch(showError);
                }}
              />
            </View>
          ) : (
            caption('purchasePrice')
          )}
          {caption('money')}
        </>
      ) : null}
    </View>
  );
});

/** Ends a style; of an open one further colours and sizes can be added. */
export const ScanStorageFooterCell = observer(function ScanStorageFooterCell(props: Props) {
  const { store, style, navigation } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const isOffered =
    store.enableScanEditNum &&
    store.expendSPUs.get(style.id) &&
    !style.isMerged &&
    !style.isRemoved;

  function add() {
    const own = (id: 'colorId' | 'sizeId', name: 'color' | 'size') =>
      [...new Map(style.leftRows.map((row) => [row[id], row[name]]))].map(
        ([codeValue, codeName]) => ({
          codeValue,
          codeName,
          name: codeName,
        }),
      );
    const colors = own('colorId', 'color');
    navigation.navigate('ColorScreen', {
      mode: 'choice',
      isFilter: true,
      hasSelectColors: colors,
      selectCallBack(chosen: ChosenSpec[]) {
        navigation.navigate('SizeScreen', {
          mode: 'choice',
          isFilter: true,
          hasSelectSizes: own('sizeId', 'size'),
          selectCallBack: (sizes: ChosenSpec[]) => store.edits.addSKU(style, chosen, sizes),
        });
      },
    });
  }

  return (
    <View style={[styles.footer, isOffered && styles.open]}>
      {isOffered ? (
        <Touchable accessibilityRole="button" onPress={add}>
          <Text style={styles.link}>{t('scanAddSpecs')}</Text>
        </Touchable>
      ) : null}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    bar: {
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      marginHorizontal: 12,
      paddingHorizontal: 8,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    caption: { ...text.note, flex: 1, textAlign: 'center' },
    column: { flex: 1, alignItems: 'center' },
    field: { width: 56 },
    footer: {
      height: 14,
      marginHorizontal: 12,
      marginBottom: 10,
      alignItems: 'center',
      justifyContent: 'center',
      borderBottomLeftRadius: 14,
      borderBottomRightRadius: 14,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    open: { height: 46 },
    link: text.link,
  });
}
