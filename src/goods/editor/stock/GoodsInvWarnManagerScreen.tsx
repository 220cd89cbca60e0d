import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { CustomKeyboardToolbar } from '../../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../../components/form/endEditing';
import { FormFooter } from '../../../components/form/FormFooter';
import { NumberField } from '../../../components/form/NumberField';
import { showError } from '../../../components/popup/showError';
import { Toast } from '../../../components/popup/Toast';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import { useUnsavedWork } from '../../../duo/useUnsavedWork';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import type { ChosenSpec } from '../../specs/ColorSizeStore';
import type { SkuInvWarning } from '../GoodsDetail';
import type { GoodsEditType } from '../GoodsEditStore';
import { ColorSections } from './ColorSections';
import { type SkuBounds, StockBoundsStore } from './StockBoundsStore';

interface Params {
  colors?: ChosenSpec[];
  sizes?: ChosenSpec[];
  type?: GoodsEditType;
  skuInvWarnings?: SkuInvWarning[];
  /** "2" where each colour and size has bounds of its own. */
  rofaInvWarningMode?: string;
  confirm?: (warnings: SkuInvWarning[]) => void;
}

const BY_COLOR_AND_SIZE = '2';

const nameOf = ({ codeName, name }: ChosenSpec) => codeName || name;

/** From which stock on the shop is warned, for each colour and size. */
export const GoodsInvWarnManagerScreen = observer(function GoodsInvWarnManagerScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { colors, sizes, skuInvWarnings, type = 'edit', rofaInvWarningMode } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => {
    const created = new StockBoundsStore();
    created.fill(colors, sizes, skuInvWarnings);
    return created;
  });
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });
  const canEdit = type !== 'check';

  function confirm() {
    endEditing();
    try {
      const warnings = store.confirm();
      route.params.confirm?.(rofaInvWarningMode === BY_COLOR_AND_SIZE ? warnings : []);
      navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  const rowsOf = (color: ChosenSpec) =>
    store.sections.find((section) => section.color === color)?.sizes ?? [];

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('invWarning')}
        onLeftClickHandler={leave}
        enableBackToHome={type === 'add' ? 'ask' : 'always'}
      />
      <DuoContentSafeAreaView>
        <ColorSections
          colors={store.sections.map(({ color }) => color)}
          header={
            canEdit && store.sections.flatMap(({ sizes }) => sizes).length > 1 ? (
              <View style={styles.block}>
                <BoundTitles name="" />
                <BoundsRow title={t('all')} size={t('all')} store={store} editable />
              </View>
            ) : null
          }
          renderColor={(color) => (
            <View style={styles.block}>
              <BoundTitles name={nameOf(color)} />
              {rowsOf(color).map(({ size, row }) => (
                <BoundsRow
                  key={size.codeValue}
                  title={`${nameOf(color)} ${nameOf(size)}`}
                  size={nameOf(size)}
                  row={row}
                  store={store}
                  editable={canEdit}
                />
              ))}
            </View>
          )}
        />
        {canEdit && <FormFooter title={t('confirm')} onPress={confirm} />}
        <CustomKeyboardToolbar />
      </DuoContentSafeAreaView>
    </Page>
  );
});

function BoundTitles({ name }: { name: string }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.row}>
      <Text style={styles.color} numberOfLines={1}>
        {name}
      </Text>
      <Text style={styles.column}>{t('invWarnLower')}</Text>
      <Text style={styles.column}>{t('invWarnUpper')}</Text>
    </View>
  );
}

interface RowProps {
  title: string;
  size: string;
  /** Without one the row stands for all colours and sizes. */
  row?: SkuBounds;
  store: StockBoundsStore;
  editable: boolean;
}

const BoundsRow = observer(function BoundsRow({ title, size, row, store, editable }: RowProps) {
  const styles = withPropsStyles(useTheme(), getStyles);

  /** A wrong bound stays to be seen, with its mark. */
  function change(bound: 'min' | 'max', num: number) {
    const text = num ? String(num) : '';
    try {
      if (row) store.change(row, bound, text);
      else store.changeAll(bound, text);
    } catch (error) {
      Toast.show((error as Error).message);
    }
  }

  const { minValue, maxValue } = row ?? store.common;
  const bounds = [
    { bound: 'min', name: t('invWarnLower'), value: minValue, isWrong: row?.showMinError },
    { bound: 'max', name: t('invWarnUpper'), value: maxValue, isWrong: row?.showMaxError },
  ] as const;
  return (
    <View style={styles.row}>
      <Text style={styles.size} numberOfLines={1}>
        {size}
      </Text>
      {bounds.map(({ bound, name, value, isWrong }) => (
        <NumberField
          key={bound}
          title={`${title} ${name}`}
          value={value === '' ? undefined : Number(value)}
          emptyToZero
          editable={editable}
          placeholder="-"
          style={[styles.field, isWrong && styles.wrong]}
          onChange={(num) => change(bound, num)}
        />
      ))}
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
      gap: 16,
      paddingHorizontal: 16,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    color: { ...text.heading, flex: 1 },
    column: { ...text.note, width: 84, textAlign: 'center' },
    size: { ...text.name, flex: 1 },
    field: { width: 84 },
    wrong: { color: colors.qk_redColor, backgroundColor: colors.qk_tertiaryNoticeBackgroundColor },
  });
}
