import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { CustomKeyboardToolbar } from '../../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../../components/form/endEditing';
import { FormEditorCell } from '../../../components/form/FormEditorCell';
import { FormFooter } from '../../../components/form/FormFooter';
import { showError } from '../../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { captioned, listed } from '../../../core/texts/punctuation';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import { useUnsavedWork } from '../../../duo/useUnsavedWork';
import { SkuNumberList } from '../../../goods/editor/stock/SkuNumberList';
import { SkuNumbers } from '../../../goods/editor/stock/SkuNumbers';
import type { ChosenSpec } from '../../../goods/specs/ColorSizeStore';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { numOf, type SkuRow, UNIFORM } from '../ScanPreview';
import type { ScanStorageStoreV2 } from '../ScanStorageStoreV2';
import type { ScanStyle } from '../ScanStyle';

interface Params {
  store: ScanStorageStoreV2;
  style: ScanStyle;
}

const specsOf = (rows: readonly SkuRow[], kind: 'color' | 'size'): ChosenSpec[] => {
  const id = `${kind}Id` as const;
  const known = rows.filter((row) => row[id] > 0 && row[id] !== UNIFORM[id]);
  return [...new Map(known.map((row) => [row[id], row[kind]]))].map(([codeValue, name]) => ({
    codeValue,
    codeName: name,
    name,
  }));
};

const nameOf = (specs: readonly ChosenSpec[], id: number) => {
  const spec = specs.find(({ codeValue }) => Number(codeValue) === id);
  return spec?.codeName || spec?.name || '';
};

/** Spreads the pieces of a style over colours and sizes, also over others than the supplier named. */
export const ScanStorageSpecAdjustScreen = observer(function ScanStorageSpecAdjustScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { store, style } = route.params;
  const [rows] = useState(() => style.leftRows);
  const { spec1, spec2 } = stores.commonStore;
  const total = style.edit.mergedQuantity ?? numOf(rows);
  // Pieces that go back are spread like those that come.
  const sign = total < 0 ? -1 : 1;
  const [before] = useState(
    () =>
      new SkuNumbers(
        specsOf(rows, 'color'),
        specsOf(rows, 'size'),
        // One colour and size can have two rows, at two prices.
        rows.map(({ colorId, sizeId }) => {
          const same = rows.filter((row) => row.colorId === colorId && row.sizeId === sizeId);
          return { colorId, sizeId, stockNum: sign * numOf(same) };
        }),
      ),
  );
  const [numbers, setNumbers] = useState(before);
  const { colors, sizes } = numbers;

  const isSpread = useRef(false);
  const leave = useUnsavedWork({
    navigation,
    route,
    hasChanges: () =>
      !isSpread.current &&
      (colors !== before.colors || sizes !== before.sizes || numbers.changedRows.length > 0),
  });

  const choose = (kind: 'color' | 'size') =>
    navigation.navigate(kind === 'color' ? 'ColorScreen' : 'SizeScreen', {
      mode: 'choice',
      isFilter: true,
      hasSelectColors: colors,
      hasSelectSizes: sizes,
      selectCallBack: (chosen: ChosenSpec[]) =>
        setNumbers((now) =>
          kind === 'color' ? now.withSpecs(chosen, now.sizes) : now.withSpecs(now.colors, chosen),
        ),
    });
  const names = (specs: readonly ChosenSpec[]) =>
    listed(specs.map(({ codeName, name }) => codeName || name)) || undefined;

  function confirm() {
    endEditing();
    try {
      const items = numbers.rows.map(({ colorId, sizeId, stockNum }) => ({
        colorId,
        color: nameOf(colors, colorId),
        sizeId,
        size: nameOf(sizes, sizeId),
        stockNum: sign * stockNum,
      }));
      store.edits.completeMergeReallocation(style, items, total);
      isSpread.current = true;
      navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('scanSplit')} onLeftClickHandler={leave} />
      <DuoContentSafeAreaView>
        <FormEditorCell
          title={spec1.name}
          placeholder={t('pleaseSelect')}
          value={names(colors)}
          onPress={() => choose('color')}
        />
        <FormEditorCell
          title={spec2.name}
          placeholder={t('pleaseSelect')}
          value={names(sizes)}
          onPress={() => choose('size')}
        />
        <ScanStorageSpecSumHeader numbers={numbers} total={total} />
        <SkuNumberList key={`${names(colors)} ${names(sizes)}`} numbers={numbers} editable />
        <FormFooter title={t('confirm')} onPress={confirm} />
        <CustomKeyboardToolbar />
      </DuoContentSafeAreaView>
    </Page>
  );
});

const ScanStorageSpecSumHeader = observer(function ScanStorageSpecSumHeader(props: {
  numbers: SkuNumbers;
  total: number;
}) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { numbers, total } = props;
  const caption = t(total < 0 ? 'sentBackNum' : 'scanReceived');
  return (
    <View style={styles.sums}>
      <Text style={styles.text}>{captioned(caption, Math.abs(total))}</Text>
      <Text style={styles.text}>{captioned(t('scanSpread'), numbers.sumOf())}</Text>
    </View>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    sums: {
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: 16,
    },
    text: texts(theme).value,
  });
}
